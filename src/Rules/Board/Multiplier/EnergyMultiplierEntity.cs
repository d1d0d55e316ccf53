/*
 * Holds the saved state of the energy multiplier: the selected multiplier, the lists of unlocked
 * and announced ones, and the energy spent per multiplier. EnergyMultiplierUnlocks fills the four
 * lists, and EnergyMultiplierHandler offers a multiplier above 1 only if it is in both energy
 * lists. Nothing here requests a save.
 */
namespace RibbonRoom;

public partial class EnergyMultiplierEntity
{
    public int Multiplier = 1;
    public List<int> LevelUnlockedMultipliers = [];
    public List<int> LevelUnlockPopupShownMultipliers = [];
    public List<int> EnergyUnlockedMultipliers = [];
    public List<int> EnergyUnlockPopupShownMultipliers = [];
    /// <summary>
    /// Rises by one when the handler skips its third token upgrade of a session. At three, no more
    /// upgrades are skipped.
    /// </summary>
    public int TutorialStep103WorkaroundCount;

    /// <summary>The energy spent since the last report, by the energy cost of a single tap.</summary>
    public Dictionary<int, int> EnergySpends = [];

    /// <summary>
    /// The array is new on each access, but it holds the lists themselves, so clearing them changes
    /// the saved fields.
    /// </summary>
    private List<int>[] UnlockedAndAnnouncedMultiplierLists =>
        [LevelUnlockedMultipliers, LevelUnlockPopupShownMultipliers, EnergyUnlockedMultipliers, EnergyUnlockPopupShownMultipliers];

    /// <summary>
    /// A missing key counts as 0: two taps of 4 energy leave 8 under key 4.
    /// </summary>
    public void AddSpentEnergy(int multiplier, int spentEnergy) =>
        EnergySpends[multiplier] = EnergySpends.GetValueOrDefault(multiplier) + spentEnergy;

    public void ResetSpentEnergy() => EnergySpends.Clear();

    public void LogUnlockedMultipliers()
    {
        EnergyMultiplierHandler.Log("Level Unlocked multipliers: " + string.Join(',', LevelUnlockedMultipliers));
        EnergyMultiplierHandler.Log("Energy Unlocked multipliers: " + string.Join(',', EnergyUnlockedMultipliers));
        EnergyMultiplierHandler.Log("Level Unlock Popup Shown multipliers: " + string.Join(',', LevelUnlockPopupShownMultipliers));
        EnergyMultiplierHandler.Log("Energy Unlock Popup Shown multipliers: " + string.Join(',', EnergyUnlockPopupShownMultipliers));
    }

    /// <summary>Sorts the lists and removes duplicates, which older versions could contain.</summary>
    public void SortUnlockedMultipliers()
    {
        foreach (var list in UnlockedAndAnnouncedMultiplierLists)
        {
            // The sorted copy must be complete before Clear empties its source. [4, 2, 4] becomes
            // [2, 4].
            int[] sorted = [.. list.Distinct().Order()];
            list.Clear();
            list.AddRange(sorted);
        }
    }

    /// <summary>Resets everything except TutorialStep103WorkaroundCount.</summary>
    public void LockAllMultipliers()
    {
        Multiplier = 1;
        foreach (var list in UnlockedAndAnnouncedMultiplierLists)
            list.Clear();
        ResetSpentEnergy();
    }
}
