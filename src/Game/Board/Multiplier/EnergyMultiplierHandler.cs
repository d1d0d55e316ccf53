namespace RibbonRoom;

/// <summary>
/// Lets the player spend more energy on a tap of a spawner to get an item of a higher level. Without a config, every tap costs the normal
/// energy.
/// </summary>
public sealed class EnergyMultiplierHandler
{
    public const string LocalizationTableName = "EnergyMultiplierStrings";
    private const int TutorialTokenCount = 3,
        MaxTutorialSessions = 3;

    private bool _isActivated;
    private int _givenTutorialTokenCount;

    public BoardEntity BoardEntity { get; private set; } = null!;

    public EnergyMultiplierEntity? Entity { get; private set; }

    public EnergyMultiplierConfig? Config { get; private set; }

    public EnergyMultiplierSprites Sprites { get; private set; } = null!;

    /// <summary>Returns by how many levels the spawned item is raised. Each doubling of the energy adds one level.</summary>
    public static int GetLevelIncrease(int multiplier) => int.Log2(multiplier);

    public static void Log(string message) => LogManager.Log("EnergyMultiplier: " + message);

    /// <summary>Returns a text of this feature. Its placeholders are [0], [1] and so on.</summary>
    public static string GetLocalizedString(string key, params ReadOnlySpan<int> values)
    {
        var text = Localizer.Instance.GetLocalizedStringFromTable(LocalizationTableName, key);
        for (var i = 0; i < values.Length; i++)
            text = text.Replace($"[{i}]", $"{values[i]}");
        return text;
    }

    public void Initialize(BoardEntity boardEntity)
    {
        BoardEntity = boardEntity;
        Entity = boardEntity.FeatureEntity.EnergyMultiplierEntity;
        _isActivated = false;
        Config = RemoteFeatures.EnergyMultiplier.Value;
    }

    public void SetSprites(EnergyMultiplierSprites sprites) => Sprites = sprites;

    public void ActivateFeature() => _isActivated = true;

    public int GetEnergyCost(int itemSetID, bool isEventBoard) => CanMultiplySpawner(itemSetID, isEventBoard) ? Entity!.Multiplier : 1;

    /// <summary>Lowers the multiplier to the highest one that the player can afford. Without any energy it stays as it is.</summary>
    public void LowerMultiplierToAffordable(int itemSetID, bool isEventBoard)
    {
        if (!CanMultiplySpawner(itemSetID, isEventBoard) || Wallet.CanAfford(CollectableType.Energy, Entity!.Multiplier))
            return;
        var affordableMultipliers = GetUnlockedMultipliers().FindAll(multiplier => BoardEntity.User.Energy >= multiplier);
        if (affordableMultipliers.Count == 0)
            return;
        Entity.Multiplier = affordableMultipliers.Max();
        EventBus<EnergyMultiplierEvents.ShownMultiplierChanged>.Raise(new(Entity.Multiplier));
        EventBus<EnergyMultiplierEvents.MultiplierLowered>.Raise(new(Entity.Multiplier));
        EventBusRaiser.SaveBoard();
    }

    public float GetCapacityCost(int itemSetID, bool isEventBoard)
    {
        if (!CanMultiplySpawner(itemSetID, isEventBoard))
            return 1;
        var options = Config!.GetMultiplierOptions(Entity!.Multiplier);
        return options?.GetCapacityCostOfSpawner(ItemChainManager.GetDefaultSetIDFromArchivedID(itemSetID)) ?? 1;
    }

    public BoardItemData GetItemWithLevelIncrease(BoardItemData itemData, int spentEnergy, BoardData boardData, bool isEventBoard)
    {
        var isMultiplied = IsMultiplierAvailable(isEventBoard) && spentEnergy > 1;
        if (!isMultiplied || itemData is BoardItemEventCurrency)
            return itemData;
        var isTutorialToken = TryKeepTutorialTokenLevel(itemData);
        if (isTutorialToken)
            return itemData;
        var itemSet = boardData.GetExactItemSet(itemData.SetID);
        if (itemSet == null)
            return itemData;
        var increasedLevel = Math.Min(itemData.Level + GetLevelIncrease(spentEnergy), itemSet.Items.Count);
        var increased = itemSet.Items[increasedLevel - 1];
        Log($"consumed {spentEnergy} energy. Set {itemSet.SetID} {itemSet.Name}. Increased level {itemData.Level} to {increased.Level}");
        return increased;
    }

    public float GetCurrencyClosestLevelProbability()
    {
        if (!_isActivated || !IsMultiplierAvailable(isEventBoard: false))
            return 1;
        return Math.Clamp(Config!.CurrencyClosestLevelProbability, 0, 1);
    }

    /// <summary>Returns true if the player could afford a higher multiplier on this spawner than the selected one.</summary>
    public bool ShouldShowTooltip(ItemController spawner, out int maxAvailableMultiplier)
    {
        var isUsable = _isActivated && CanMultiplySpawner(spawner.Entity.SetID, isEventBoard: false);
        maxAvailableMultiplier = isUsable ? GetAffordableMultipliers().Max() : 1;
        return Entity?.Multiplier < maxAvailableMultiplier;
    }

    /// <summary>Returns the energy mark of a spawner for this multiplier, or null for the default mark.</summary>
    public Sprite? FindSpawnerEnergySprite(ItemController spawner, int multiplier) =>
        _isActivated && CanMultiplySpawner(spawner.Entity.SetID, isEventBoard: false) ? Sprites.GetSpawnerEnergySprite(multiplier) : null;

    /// <summary>Returns the multipliers for which the player has enough energy now.</summary>
    public List<int> GetAffordableMultipliers() => FindUnlockedMultipliers(option => BoardEntity.User.Energy >= option.UnlockEnergy);

    public List<int> GetUnlockedMultipliers() => FindUnlockedMultipliers(_ => true);

    private List<int> FindUnlockedMultipliers(Func<EnergyMultiplierOptions, bool> condition)
    {
        if (!IsMultiplierAvailable(isEventBoard: false))
            return [1];
        var offered = Config!.MultiplierOptions.Where(option =>
            Entity!.EnergyUnlockedMultipliers.Contains(option.Multiplier)
            && Entity.EnergyUnlockPopupShownMultipliers.Contains(option.Multiplier)
            && condition(option)
        );
        return [.. offered.Select(option => option.Multiplier).Prepend(1).Distinct()];
    }

    /// <summary>
    /// Returns true if the token must keep its level. The vending machine's tutorial needs tokens of level 1, so the multiplier does not
    /// raise the first few tokens of a session.
    /// </summary>
    private bool TryKeepTutorialTokenLevel(BoardItemData item)
    {
        if (item is not { SetID: ItemSetIDs.Tokens, Level: 1 } || !Tutorials.IsStepPending(TutorialStepId.MergeTokens))
            return false;
        if (_givenTutorialTokenCount >= TutorialTokenCount || Entity!.TutorialStep103WorkaroundCount >= MaxTutorialSessions)
            return false;
        _givenTutorialTokenCount++;
        if (_givenTutorialTokenCount == TutorialTokenCount)
            Entity.TutorialStep103WorkaroundCount++;
        return true;
    }

    private bool IsMultiplierAvailable(bool isEventBoard) => !isEventBoard && Entity != null && Config is { IsActive: true };

    private bool CanMultiplySpawner(int itemSetID, bool isEventBoard) =>
        IsMultiplierAvailable(isEventBoard) && Config!.EnabledSpawners.Contains(ItemChainManager.GetDefaultSetIDFromArchivedID(itemSetID));
}
