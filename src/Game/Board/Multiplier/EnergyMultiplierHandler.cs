namespace RibbonRoom;

/// <summary>Lets one tap of a spawner spend more energy for a higher item. Without a configuration every tap is an ordinary one.</summary>
public sealed class EnergyMultiplierHandler
{
    public const string LocalizationTableName = "EnergyMultiplierStrings";
    private const int LessonTokens = 3,
        LessonRuns = 3;

    private bool _isActivated;
    private int _tutorialStep103Counter;

    public BoardEntity BoardEntity { get; private set; } = null!;

    public EnergyMultiplierEntity? Entity { get; private set; }

    public EnergyMultiplierConfig? Config { get; private set; }

    public EnergyMultiplierAssetContainer Assets { get; private set; } = null!;

    /// <summary>Each doubling of the energy is worth one level.</summary>
    public static int LevelIncrease(int multiplier) => int.Log2(multiplier);

    public static void Log(string message) => LogManager.Log("EnergyMultiplier: " + message);

    /// <summary>The feature's texts mark their values as [0], [1].</summary>
    public static string GetLocalizedString(string key, params ReadOnlySpan<int> values)
    {
        var text = Localizer.Instance.GetLocalizedStringFromTable(LocalizationTableName, key);
        for (var i = 0; i < values.Length; i++)
            text = text.Replace($"[{i}]", $"{values[i]}");
        return text;
    }

    public void Initialize(BoardEntity boardEntity)
    {
        (BoardEntity, Entity, _isActivated) = (boardEntity, boardEntity.FeatureEntity.EnergyMultiplierEntity, false);
        Config = RemoteFeatures.EnergyMultiplier.Value;
    }

    public void SetData(EnergyMultiplierAssetContainer assets) => Assets = assets;

    public void SetActive() => _isActivated = true;

    public int GetEnergyConsumeAmount(int itemSetID, bool isBoardEvent) => Multiplies(itemSetID, isBoardEvent) ? Entity!.Multiplier : 1;

    /// <summary>Goes down to what the energy still pays for. Only a player without any is out of energy.</summary>
    public void StepDownIfShort(int itemSetID, bool isBoardEvent)
    {
        if (!Multiplies(itemSetID, isBoardEvent) || Wallet.Holds(CollectableType.Energy, Entity!.Multiplier))
            return;
        if (GetUnlockedMultipliers().FindAll(multiplier => BoardEntity.User.Energy >= multiplier) is not { Count: > 0 } affordable)
            return;
        Entity.Multiplier = affordable.Max();
        EventBus<EnergyMultiplierEvents.MultiplierViewChanged>.Raise(new(Entity.Multiplier));
        EventBus<EnergyMultiplierEvents.SteppedDown>.Raise(new(Entity.Multiplier));
        EventBusRaiser.SaveBoard();
    }

    public float GetCapacityReduceAmount(int itemSetID, bool isBoardEvent) =>
        Multiplies(itemSetID, isBoardEvent) && Config!.GetMultiplierOptions(Entity!.Multiplier) is { } options
            ? options.GetCapacityReduceAmount(ItemChainManager.GetDefaultSetIDFromArchivedID(itemSetID))
            : 1;

    public BoardItemData GetIncreasedItemData(BoardItemData itemData, int energyConsumeAmount, BoardData boardData, bool isBoardEvent)
    {
        if (!IsOn(isBoardEvent) || energyConsumeAmount < 2 || itemData is BoardItemEventCurrency || TakeLessonToken(itemData))
            return itemData;
        if (boardData.GetExactItemSet(itemData.SetID) is not { } set)
            return itemData;
        var increased = set.Items[Math.Min(itemData.Level + LevelIncrease(energyConsumeAmount), set.Items.Count) - 1];
        Log($"consumed {energyConsumeAmount} energy. Set {set.SetID} {set.Name}. Increased level {itemData.Level} to {increased.Level}");
        return increased;
    }

    public float GetCurrencyClosestLevelProbability() =>
        _isActivated && IsOn(isBoardEvent: false)
            ? Config!.CurrencyClosestLevelProbability = Math.Clamp(Config.CurrencyClosestLevelProbability, 0, 1)
            : 1;

    /// <summary>Whether the player could afford a higher multiplier on this spawner than the chosen one.</summary>
    public bool ShouldShowTooltip(ItemController spawner, out int maxAvailableMultiplier)
    {
        maxAvailableMultiplier =
            _isActivated && Multiplies(spawner.Entity.SetID, isBoardEvent: false) ? GetAvailableMultipliers().Max() : 1;
        return Entity?.Multiplier < maxAvailableMultiplier;
    }

    /// <summary>The mark that a spawner bears at a multiplier; none where the plain one serves.</summary>
    public Sprite? FindSpawnerMark(ItemController spawner, int multiplier) =>
        _isActivated && Multiplies(spawner.Entity.SetID, isBoardEvent: false) ? Assets.GetSpawnerEnergySprite(multiplier) : null;

    /// <summary>Those for which the player has the energy now.</summary>
    public List<int> GetAvailableMultipliers() => FindMultipliers(option => BoardEntity.User.Energy >= option.UnlockEnergy);

    public List<int> GetUnlockedMultipliers() => FindMultipliers(_ => true);

    private List<int> FindMultipliers(Func<EnergyMultiplierOptions, bool> fits)
    {
        if (!IsOn(isBoardEvent: false))
            return [1];
        var offered = Config!.MultiplierOptions.Where(option =>
            Entity!.EnergyUnlockedMultipliers.Contains(option.Multiplier)
            && Entity.EnergyUnlockPopupShownMultipliers.Contains(option.Multiplier)
            && fits(option)
        );
        return [.. offered.Select(option => option.Multiplier).Prepend(1).Distinct()];
    }

    /// <summary>The vending machine's lesson needs plain tokens, so the first few of a run keep their level.</summary>
    private bool TakeLessonToken(BoardItemData item)
    {
        if (item is not { SetID: ItemSetIDs.Tokens, Level: 1 } || !Lessons.IsPending(TutorialIndex.MergeTokens))
            return false;
        if (_tutorialStep103Counter >= LessonTokens || Entity!.TutorialStep103WorkaroundCount >= LessonRuns)
            return false;
        if (++_tutorialStep103Counter == LessonTokens)
            Entity.TutorialStep103WorkaroundCount++;
        return true;
    }

    private bool IsOn(bool isBoardEvent) => !isBoardEvent && Entity != null && Config is { IsActive: true };

    private bool Multiplies(int itemSetID, bool isBoardEvent) =>
        IsOn(isBoardEvent) && Config!.EnabledSpawners.Contains(ItemChainManager.GetDefaultSetIDFromArchivedID(itemSetID));
}
