/*
 * Decides what a spawner tap costs, which multipliers the player can use and how far the spent
 * energy raises the spawned item. Initialize must run first, because it supplies the save, the
 * entity and the config that the other methods read. ActivateFeature then switches on the
 * suggestions, the spawner marks and the configured rounding chance, while costs and item upgrades
 * don't wait for it. SavedBoardSpawner passes the energy spent on a tap to
 * GetItemUpgradedByMultiplier, which turns it into levels. On an event board or without an active
 * config, a tap costs 1 and items keep their level.
 */
namespace RibbonRoom;

/// <summary>Lets the player spend more energy on a tap of a spawner to get an item of a higher level.</summary>
public sealed class EnergyMultiplierHandler
{
    public const string LocalizationTableName = "EnergyMultiplierStrings";
    private const int MaxSkippedTokenUpgradesPerSession = 3,
        MaxSessionsWithSkippedTokenUpgrades = 3;

    private bool _isFeatureActivated;
    /// <summary>
    /// Lives only in memory, and Initialize doesn't reset it, so it counts for the lifetime of this
    /// handler.
    /// </summary>
    private int _skippedTokenUpgradesInThisSession;

    public PlayerSave PlayerSave { get; private set; } = null!;

    public EnergyMultiplierEntity? Entity { get; private set; }

    public EnergyMultiplierConfig? Config { get; private set; }

    /// <summary>Null if the feature is switched off.</summary>
    public EnergyMultiplierUnlocks? Unlocks => Entity != null && Config is { IsActive: true } ? new(Entity, Config, PlayerSave.User) : null;

    public EnergyMultiplierSprites Sprites { get; private set; } = null!;

    /// <summary>Each doubling of the energy raises the spawned item by one level.</summary>
    public static int GetItemLevelIncrease(int multiplier) => int.Log2(multiplier);

    public static void Log(string message) => LogManager.Log("EnergyMultiplier: " + message);

    /// <summary>Returns a text of this feature. Its placeholders are [0], [1] and so on.</summary>
    public static string GetLocalizedString(string key, params ReadOnlySpan<int> placeholderValues)
    {
        var text = Localizer.Instance.GetLocalizedStringFromTable(LocalizationTableName, key);
        for (var i = 0; i < placeholderValues.Length; i++)
            text = text.Replace($"[{i}]", NumberFormatter.Format(placeholderValues[i]));
        return text;
    }

    public void Initialize(PlayerSave playerSave)
    {
        PlayerSave = playerSave;
        Entity = playerSave.FeatureEntity.EnergyMultiplierEntity;
        // After each Initialize, ActivateFeature has to be called again.
        _isFeatureActivated = false;
        Config = RemoteFeatures.EnergyMultiplier.Value;
    }

    public void SetSprites(EnergyMultiplierSprites sprites) => Sprites = sprites;

    public void ActivateFeature() => _isFeatureActivated = true;

    public int GetEnergyCostOfSpawn(int itemSetID, bool isEventBoard) =>
        CanUseMultiplierOnSpawner(itemSetID, isEventBoard) ? Entity!.Multiplier : 1;

    /// <summary>Lowers the multiplier to the highest affordable one. Without any energy it stays as it is.</summary>
    public void LowerMultiplierIfUnaffordable(int itemSetID, bool isEventBoard)
    {
        // An affordable multiplier is left alone, so this method never raises it.
        if (!CanUseMultiplierOnSpawner(itemSetID, isEventBoard) || PlayerSave.Wallet.CanAfford(CollectableType.Energy, Entity!.Multiplier))
            return;
        // Compares energy with the multiplier itself, which is the cost of a tap, and not with
        // UnlockEnergy. With 5 energy and 1, 2, 4 and 8 unlocked, 4 is chosen. As 1 is always in
        // the unlocked list, the result is empty only below 1 energy.
        var affordableMultipliers = GetUnlockedMultipliers().FindAll(multiplier => PlayerSave.User.Energy >= multiplier);
        if (affordableMultipliers.Count == 0)
            return;
        var multiplier = affordableMultipliers.Max();
        EventBus<EnergyMultiplierEvents.ShownMultiplierChanged>.Raise(new(multiplier));
        SelectMultiplier(multiplier);
    }

    public void SelectMultiplier(int multiplier)
    {
        // Selecting the current multiplier again neither requests a save nor raises the event.
        if (Entity!.Multiplier == multiplier)
            return;
        Entity.Multiplier = multiplier;
        EventRaiser.RequestPlayerDataSave();
        EventBus<EnergyMultiplierEvents.MultiplierChanged>.Raise(new(multiplier));
    }

    /// <summary>Lowers the multiplier if the current config no longer has it.</summary>
    public void LockUnavailableMultiplier() => Entity?.Multiplier = Math.Clamp(Entity.Multiplier, 1, GetUnlockedMultipliers().Max());

    public float GetSpawnerCapacityUsedPerSpawn(int itemSetID, bool isEventBoard)
    {
        if (!CanUseMultiplierOnSpawner(itemSetID, isEventBoard))
            return 1;
        // The config may have no entry for the saved multiplier; a spawn then uses 1 capacity, as
        // it does without the feature.
        var options = Config!.FindMultiplierConfig(Entity!.Multiplier);
        return options?.GetSpawnerCapacityUsedPerSpawn(ItemChainManager.GetSetIdInFirstChainVersion(itemSetID)) ?? 1;
    }

    public BoardItemData GetItemUpgradedByMultiplier(BoardItemData itemData, int spentEnergy, BoardData boardData, bool isEventBoard)
    {
        // Goes by the energy that was really spent, not by the currently selected multiplier.
        var isMultiplied = IsMultiplierAvailableOnBoard(isEventBoard) && spentEnergy > 1;
        if (!isMultiplied || itemData is EventCurrencyBoardItem)
            return itemData;
        // Must come after the checks above, because each skip uses up part of the session's limit.
        if (TrySkipTokenUpgrade(itemData))
            return itemData;
        var itemSet = boardData.GetItemSet(itemData.SetID);
        if (itemSet == null)
            return itemData;
        // The level stops at the end of the set: level 3 with 4 energy gives 3 + 2 = 5, but 4 in a
        // set of four items. The logarithm rounds down, so 3 energy adds one level.
        var increasedLevel = Math.Min(itemData.Level + GetItemLevelIncrease(spentEnergy), itemSet.Items.Count);
        // Levels start at 1 and indexes at 0, so level 5 is at index 4.
        var increased = itemSet.Items[increasedLevel - 1];
        Log($"consumed {spentEnergy} energy. Set {itemSet.SetID} {itemSet.Name}. Increased level {itemData.Level} to {increased.Level}");
        return increased;
    }

    public float GetChanceToRoundCurrencyItemToNearestLevel()
    {
        if (!_isFeatureActivated || !IsMultiplierAvailableOnBoard(isEventBoard: false))
            return 1;
        // Keeps the configured value within the range of a probability.
        return Math.Clamp(Config!.CurrencyClosestLevelProbability, 0, 1);
    }

    /// <summary>Returns true if the player could afford a higher multiplier on this spawner.</summary>
    public bool ShouldSuggestHigherMultiplier(int spawnerSetId, out int maxAvailableMultiplier)
    {
        var isUsable = _isFeatureActivated && CanUseMultiplierOnSpawner(spawnerSetId, isEventBoard: false);
        // Max needs a list that isn't empty; GetAffordableMultipliers contains at least 1.
        maxAvailableMultiplier = isUsable ? GetAffordableMultipliers().Max() : 1;
        // Without an entity the comparison with null is false, so nothing is suggested.
        return Entity?.Multiplier < maxAvailableMultiplier;
    }

    /// <summary>Returns the spawner's energy mark, or null for the default mark.</summary>
    public Sprite? FindSpawnerEnergySprite(int spawnerSetId, int multiplier) =>
        _isFeatureActivated && CanUseMultiplierOnSpawner(spawnerSetId, isEventBoard: false)
            ? Sprites.GetSpawnerEnergySprite(multiplier)
            : null;

    /// <summary>
    /// Goes by each option's UnlockEnergy, which can differ from the cost of a tap that
    /// LowerMultiplierIfUnaffordable checks.
    /// </summary>
    public List<int> GetAffordableMultipliers() => FindUnlockedMultipliersWhere(option => PlayerSave.User.Energy >= option.UnlockEnergy);

    public List<int> GetUnlockedMultipliers() => FindUnlockedMultipliersWhere(_ => true);

    /// <summary>
    /// The result always contains 1, and callers rely on that when they call Max.
    /// </summary>
    private List<int> FindUnlockedMultipliersWhere(Func<SingleMultiplierConfig, bool> condition)
    {
        if (!IsMultiplierAvailableOnBoard(isEventBoard: false))
            return [1];
        // An option must be unlocked by energy and also announced by a popup. The level lists
        // aren't consulted here.
        var offered = Config!.MultiplierOptions.Where(option =>
            Entity!.EnergyUnlockedMultipliers.Contains(option.Multiplier)
            && Entity.EnergyUnlockPopupShownMultipliers.Contains(option.Multiplier)
            && condition(option)
        );
        // Distinct keeps 1 from appearing twice if the config offers it too. The rest follows the
        // order of the config, which need not be ascending.
        return [.. offered.Select(option => option.Multiplier).Prepend(1).Distinct()];
    }

    /// <summary>
    /// Returns true if the token must keep its level. The vending machine's tutorial needs tokens of level 1, so the first few tokens of a
    /// session are not raised.
    /// </summary>
    private bool TrySkipTokenUpgrade(BoardItemData item)
    {
        // Comparing with true also covers a missing View: the upgrade is then not skipped.
        if (
            item is not { SetID: ItemSetIDs.Tokens, Level: 1 }
            || CurrentGame.View?.IsTutorialStepPending(TutorialStepId.MergeTokens) != true
        )
            return false;
        var wereEnoughSkippedInThisSession = _skippedTokenUpgradesInThisSession >= MaxSkippedTokenUpgradesPerSession;
        var wereEnoughSkippedInEarlierSessions = Entity!.TutorialStep103WorkaroundCount >= MaxSessionsWithSkippedTokenUpgrades;
        if (wereEnoughSkippedInThisSession || wereEnoughSkippedInEarlierSessions)
            return false;
        _skippedTokenUpgradesInThisSession++;
        var isLastOfThisSession = _skippedTokenUpgradesInThisSession == MaxSkippedTokenUpgradesPerSession;
        // Only the third skip counts the session as used, and it does so once. A session with one
        // or two skips leaves the saved count as it is.
        if (isLastOfThisSession)
            Entity.TutorialStep103WorkaroundCount++;
        return true;
    }

    private bool IsMultiplierAvailableOnBoard(bool isEventBoard) => !isEventBoard && Entity != null && Config is { IsActive: true };

    /// <summary>
    /// The availability check must stay first, because it ensures that Config isn't null. The
    /// config lists spawners by the set ID of their first chain version, so the ID is converted
    /// before the lookup.
    /// </summary>
    private bool CanUseMultiplierOnSpawner(int itemSetID, bool isEventBoard) =>
        IsMultiplierAvailableOnBoard(isEventBoard)
        && Config!.EnabledSpawners.Contains(ItemChainManager.GetSetIdInFirstChainVersion(itemSetID));
}
