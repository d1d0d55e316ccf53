namespace RibbonRoom;

public abstract class BoosterData
{
    public int ID;
    public string Name = "";
    public int RequiredLevel;
    public int PackCount;
    public int RequiredGem;
    public Sprite? BoosterImage;
    public Sprite? BoosterImageSmall;

    /// <summary>The ids of the item sets on which the booster cannot be used.</summary>
    [ContentReference(ContentReferenceKind.ItemSet)]
    public List<int> BlockedIds = [];

    /// <summary>The tutorial step that points at the booster's button.</summary>
    public abstract TutorialStepId ButtonTutorialStep { get; }

    /// <summary>The tutorial step after <see cref="ButtonTutorialStep"/>. It points at an item on which the booster can be used.</summary>
    public TutorialStepId TargetTutorialStep => ButtonTutorialStep + 1;

    protected static BoostersConfig Config => CurrentGame.Balance.BoostersConfig;

    public static Type GetBoosterDataClass(BoosterType booster) =>
        booster switch
        {
            BoosterType.Axe => typeof(SplitItemBoosterData),
            BoosterType.Wand => typeof(RaiseLevelBoosterData),
            BoosterType.Charger => typeof(SkipChargingBoosterData),
            BoosterType.Dart => typeof(PopBubbleBoosterData),
            _ => throw new InvalidDataException($"There is no booster kind {booster}"),
        };

    /// <param name="reasonKeySuffix">The suffix of the text key that explains why no item is usable.</param>
    /// <returns>The positions of all usable items, or null if the board has no room for the result.</returns>
    public virtual List<BoardPositionEntity>? FindTargetPositions(ISavedBoard board, BoardData boardData, out string reasonKeySuffix)
    {
        reasonKeySuffix = "";
        return board.Positions.FindAll(position => IsPossibleTarget(position, boardData));
    }

    private bool IsPossibleTarget(BoardPositionEntity position, BoardData boardData)
    {
        if (position is not { Cell.IsLocked: false, Item: { } item })
            return false;
        if (item.RepresentsNoItem() || item.IsInJellyOrBubbleOrBox() || item.IsSpecialTaskItem(boardData))
            return false;
        if (BlockedIds.Contains(item.SetID))
            return false;
        var data = boardData.GetItemData(item.SetID, item.Level);
        return data != null && IsUsableOnItem(item, data, boardData);
    }

    public int GetGemPriceOfBoosterPack()
    {
        var config = CurrentGame.Balance.BoostersConfig.Values.Find(booster => booster.ID == ID);
        return config is { BoosterPrice: not 0 } ? config.BoosterPrice : RequiredGem;
    }

    public string GetLocalizedName() => Localizer.GetText($"key_booster_name{ID}");

    public string GetLocalizedDescription() => Localizer.GetText($"key_booster_description{ID}");

    public string GetNotUsableReason(string reasonKeySuffix) => Localizer.GetText($"key_boosternotusable{ID}{reasonKeySuffix}");

    public string GetNotUsableWarning(string? reasonKeySuffix = null) =>
        string.IsNullOrEmpty(reasonKeySuffix) ? Localizer.GetText("key_booster_warning") : GetNotUsableReason(reasonKeySuffix);

    /// <summary>
    /// Returns true if the booster has an effect on this item. Only called for items that are neither covered nor part of a special task.
    /// </summary>
    protected virtual bool IsUsableOnItem(ItemEntity item, BoardItemData data, BoardData boardData) => false;
}
