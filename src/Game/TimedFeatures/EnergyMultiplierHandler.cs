namespace VevazAzovaz.TimedFeatures;

/// <summary>Lets one tap of a spawner spend more energy for a higher item. Without a configuration every tap is an ordinary one.</summary>
public partial class EnergyMultiplierHandler
{
    public EnergyMultiplierEntity? Entity { get; private set; }

    public VeskEnergyMultiplierConfig? Config { get; private set; }

    public void Initialize(BoardEntity boardEntity)
    {
        Entity = boardEntity.FeatureEntity.EnergyMultiplierEntity;
        Config = VeskClient.GetFeatureValue<VeskEnergyMultiplierConfig>(Features.KeyEnergyMultiplierConfig);
    }

    public int GetEnergyConsumeAmount(int itemSetID, bool isBoardEvent) => Multiplies(itemSetID, isBoardEvent) ? Entity!.Multiplier : 1;

    public float GetCapacityReduceAmount(int itemSetID, bool isBoardEvent) =>
        Multiplies(itemSetID, isBoardEvent) && Config!.GetMultiplierOptions(Entity!.Multiplier) is { } options
            ? options.GetCapacityReduceAmount(ItemChainManager.GetDefaultSetIDFromArchivedID(itemSetID))
            : 1;

    /// <summary>The mark that a spawner bears at a multiplier; false where the plain one serves.</summary>
    public bool GetSpawnerEnergySprite(ItemController itemController, int multiplier, out Sprite? sprite)
    {
        sprite = null;
        return false;
    }

    /// <summary>Each doubling of the energy is worth one level.</summary>
    public BoardItemData GetIncreasedItemData(BoardItemData itemData, int energyConsumeAmount, BoardData boardData, bool isBoardEvent)
    {
        if (!IsOn(isBoardEvent) || energyConsumeAmount < 2 || boardData.GetBoardItemSetItems(itemData.SetID) is not { } levels)
            return itemData;
        return levels[Math.Min(itemData.Level + int.Log2(energyConsumeAmount), levels.Count) - 1];
    }

    private bool IsOn(bool isBoardEvent) => !isBoardEvent && Entity != null && Config is { IsActive: true };

    private bool Multiplies(int itemSetID, bool isBoardEvent) =>
        IsOn(isBoardEvent) && Config!.EnabledSpawners.Contains(ItemChainManager.GetDefaultSetIDFromArchivedID(itemSetID));
}

/// <summary>The saved state of the energy multiplier.</summary>
public partial class EnergyMultiplierEntity
{
    public int Multiplier = 1;
    public List<int> LevelUnlockedMultipliers = [];
    public List<int> LevelUnlockPopupShownMultipliers = [];
    public List<int> EnergyUnlockedMultipliers = [];
    public List<int> EnergyUnlockPopupShownMultipliers = [];
    public int TutorialStep103WorkaroundCount;

    /// <summary>Energy spent since the last report, by energy for each tap.</summary>
    public Dictionary<int, int> EnergySpends = [];

    public void AddEnergySpend(int multiplier, int energySpend) =>
        EnergySpends[multiplier] = EnergySpends.GetValueOrDefault(multiplier) + energySpend;

    public void ResetEnergySpends() => EnergySpends.Clear();
}
