/*
 * Checks the two marks of an item that a task wants: the check mark on the item and the highlight
 * of its cell. The tests change the item or drag it, let half a second pass for the marks to
 * follow, and read both through `GetMarks`.
 */
using static Tests.BoardTests.BoardTestGame;
using static Tests.ItemCodes;

namespace Tests.BoardTests;

public sealed class ItemMarkTests : IDisposable
{
    // The first task of a new game wants one of these.
    private const string RequiredItem = MakeupLevel4;

    private readonly BoardTestGame _game = StartWithEmptyBoard();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void ARequiredItemIsMarkedOnlyWhileItCanBeUsed()
    {
        var item = _game.PutItem($"{RequiredItem} jelly", 2, 5);
        _game.RunFor(0.5f);
        Assert.Equal((false, false), GetMarks(item));
        item.Entity.IsJelly = false;
        _game.Board.SavePlayerData();
        _game.RunFor(0.5f);
        Assert.Equal((true, true), GetMarks(item));
    }

    [Fact]
    public void TheCellOfADeliverableItemIsNotHighlightedWhileThePlayerDragsTheItem()
    {
        var item = _game.PutItem(RequiredItem, 2, 5);
        _game.RunFor(0.5f);
        Assert.Equal((true, true), GetMarks(item));
        _game.PressPointer(GetScreenPositionOfCell(2, 5));
        // The pointer stays within the same cell, so the release puts the item back where it was.
        _game.MovePointerTo(GetScreenPositionOfCell(2.3f, 5));
        _game.RunFor(0.5f);
        Assert.Equal((true, false), GetMarks(item));
        _game.ReleasePointer();
        _game.RunFor(0.5f);
        Assert.Equal((true, true), GetMarks(item));
    }

    /// <summary>
    /// A highlight that is missing, inactive or fully transparent counts as none.
    /// </summary>
    private static (bool HasCheckMark, bool IsCellHighlighted) GetMarks(ItemController item) =>
        (item.Parts.Find<ItemCheckMarkView>() != null, item.GetCell().DeliverableItemHighlight is { Alpha: > 0, Node.Active: true });
}
