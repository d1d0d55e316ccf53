/*
 * Derives the look of items, boxes and jelly from BoardData and the item's own level, so a board
 * with other data looks different without changes here.
 */
namespace RibbonRoom;

// Tells how items, boxes and jelly look on this board.
public partial class BoardController
{
    public override float DefaultItemScale => BoardData.ItemDefaultScale.X;

    public override float ScaleOfItemInJelly => BoardData.ItemJellyScale.X;

    public override bool ShouldShowMaxLevelBadge(ItemControllerBase item) =>
        BoardData.IsItemAtMaxLevel(item.Entity.SetID, item.Entity.Level);

    /// <summary>
    /// In a set with 8 items, level 8 is the maximum. If no data is found for the set, the
    /// comparison with null yields false.
    /// </summary>
    public override bool IsMaxLevel(ItemControllerBase item) => item.Entity.Level >= Session.FindItemDataOfSameSet(item)?.Count;

    public override int GetEventLevelThatOpensBox(ItemEntityBase item) => item.UnboxLevel;

    public override Sprite? JellySprite => BoardData.LockItemBackground;

    public override string JellyBurstEffectName => BoardData.JellyDestroyParticle;

    /// <summary>
    /// Zero unless the board data is a BoardWeekBoardData.
    /// </summary>
    public override float JellyOffsetY => (BoardData as BoardWeekBoardData)?.LockItemExtraOffset ?? 0;

    public override Sprite? GetBoxSprite(ItemEntityBase item) => item.UnboxLevel < 1 ? BoardData.BoxSprite : BoardData.LeveledBoxSprite;

    public override SortingLayerAndOrder GetItemSorting(int order) => new(SortingLayer.BoardItem, order);
}
