namespace RibbonRoom;

/// <summary>Why the energy multiplier's popup is opened.</summary>
public enum EnergyMultiplierPopupType
{
    Main,
    LevelUnlock,
    EnergyUnlock,
}

/// <summary>
/// Unlocks multipliers by the player's level and energy. The player can only use a multiplier after a popup has announced it.
/// </summary>
public sealed class EnergyMultiplierUnlocks(EnergyMultiplierEntity saved, EnergyMultiplierConfig config, UserEntity user)
{
    /// <param name="isEnergyFlyingToCounter">True while new energy is not on its counter yet. It then unlocks no multiplier.</param>
    /// <returns>The popup that must announce a multiplier, or null.</returns>
    public EnergyMultiplierPopupType? UnlockMultipliers(bool isEnergyFlyingToCounter)
    {
        var optionsForLevel = config.MultiplierOptions.FindAll(option => option.UnlockLevel <= user.Level);
        var forLevel = optionsForLevel.ConvertAll(option => option.Multiplier);
        List<int> forEnergy = isEnergyFlyingToCounter
            ? []
            : [.. optionsForLevel.Where(option => option.UnlockEnergy <= user.Energy).Select(option => option.Multiplier)];

        var hasNewForLevel = TryAddMissing(saved.LevelUnlockedMultipliers, forLevel);
        var hasNewForEnergy = TryAddMissing(saved.EnergyUnlockedMultipliers, forEnergy);
        if (hasNewForLevel || hasNewForEnergy)
            EventRaiser.RequestPlayerDataSave();

        if (forEnergy.Except(saved.EnergyUnlockPopupShownMultipliers).Any())
            return EnergyMultiplierPopupType.EnergyUnlock;
        return forLevel.Except(saved.LevelUnlockPopupShownMultipliers).Any() ? EnergyMultiplierPopupType.LevelUnlock : null;
    }

    /// <summary>Saves that a popup has announced this multiplier and all others that were unlocked in the same way.</summary>
    public void MarkAsAnnounced(int multiplier, EnergyMultiplierPopupType popupType)
    {
        switch (popupType)
        {
            case EnergyMultiplierPopupType.LevelUnlock:
                TryAddMissing(saved.LevelUnlockedMultipliers, [multiplier]);
                TryAddMissing(saved.LevelUnlockPopupShownMultipliers, saved.LevelUnlockedMultipliers);
                break;
            case EnergyMultiplierPopupType.EnergyUnlock:
                TryAddMissing(saved.EnergyUnlockedMultipliers, [multiplier]);
                TryAddMissing(saved.EnergyUnlockPopupShownMultipliers, saved.EnergyUnlockedMultipliers);
                // The popup about energy also announces that the player's level is high enough.
                TryAddMissing(saved.LevelUnlockedMultipliers, saved.EnergyUnlockedMultipliers);
                TryAddMissing(saved.LevelUnlockPopupShownMultipliers, saved.EnergyUnlockedMultipliers);
                break;
            default:
                return;
        }
        EventRaiser.RequestPlayerDataSave();
    }

    private static bool TryAddMissing(List<int> knownMultipliers, List<int> multipliers)
    {
        var missing = multipliers.Except(knownMultipliers).ToList();
        knownMultipliers.AddRange(missing);
        return missing.Count > 0;
    }
}
