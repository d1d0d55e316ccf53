/*
 * Checks how input blocks on board items add up, whom they cover and when they end. Each test
 * plays on an otherwise empty board and reads the result from `AllowedInput` of its items. The
 * expected rule is that the strictest live block wins and that an item without any block can be
 * dragged. Blocks come from direct calls to `ItemInputBlocks`, from a popup, a booster or the
 * tutorial, and the later tests show that these sources do not cancel each other.
 */
using static RibbonRoom.AllowedItemInput;
using static Tests.ItemCodes;

namespace Tests.BoardTests;

public sealed class ItemInputBlockTests : IDisposable
{
    private readonly BoardTestGame _game = BoardTestGame.StartWithEmptyBoard(8);

    /// <summary>
    /// xUnit builds a new instance for each test case, so each case starts with its own game. The
    /// one booster is there for `ChooseWand`.
    /// </summary>
    public ItemInputBlockTests()
    {
        _game.SetPlayerLevelAndBoosters(8, 1);
        _game.Restart();
    }

    public void Dispose() => _game.Dispose();

    private ItemInputBlocks Blocks => _game.Board.ItemInputBlocks;

    [Fact]
    public void AnItemAllowsOnlyWhatNoBlockForbids()
    {
        var item = _game.PutItem(MakeupLevel4, 3, 4);
        var selectBlock = Blocks.Block(_game.Board, _ => Select);
        var useBlock = Blocks.Block(_game.Board, _ => Use);
        Assert.Equal(Select, item.AllowedInput);
        selectBlock.Dispose();
        Assert.Equal(Use, item.AllowedInput);
        // The second `Dispose` of the same block must change nothing. If it ended another block,
        // the limit to `Use` would be lost here.
        selectBlock.Dispose();
        Assert.Equal(Use, item.AllowedInput);
        useBlock.Dispose();
        Assert.Equal(Drag, item.AllowedInput);
    }

    [Fact]
    public void ABlockAlsoAppliesToItemsThatAppearLaterAndEndsWithItsOwner()
    {
        var owner = new Node().AddComponent<Picture>();
        // The handle is dropped, so only the destruction of the owner can end this block.
        _ = Blocks.Block(owner, _ => Nothing);
        var item = _game.PutItem(MakeupLevel4, 3, 4);
        Assert.Equal(Nothing, item.AllowedInput);
        owner.Node.Destroy();
        Assert.Equal(Drag, item.AllowedInput);
    }

    [Fact]
    public void TheBlockOfOneItemEndsWhenTheItemLeavesTheBoard()
    {
        var item = _game.PutItem(MakeupLevel4, 3, 4);
        var other = _game.PutItem(MakeupLevel4, 5, 5);
        _ = Blocks.BlockItem(item);
        Assert.Equal((Nothing, Drag), (item.AllowedInput, other.AllowedInput));

        _game.Board.Placer.RemoveItemAt(new Coordinate(3, 4));
        // Filling every free cell makes the pool hand out the removed view again. The list is
        // copied first because each `PutItem` changes which positions are free.
        foreach (var free in _game.Board.Grid.GetFreePositions().ToList())
            _game.PutItem(HairLevel1, free.Coordinate.x, free.Coordinate.y);
        // One of the new items has the pooled view of the removed item.
        Assert.Contains(item, _game.Board.Items);
        Assert.All(_game.Board.Items, newItem => Assert.Equal(Drag, newItem.AllowedInput));
    }

    /// <summary>Dropping an item can open a popup, which needs a block, too.</summary>
    [Fact]
    public void NoBlockIsForgottenIfTheDroppedItemStartsAnotherOneForTheSameOwner()
    {
        var item = _game.PutItem(MakeupLevel4, 3, 4);
        _game.PressPointer(BoardTestGame.GetScreenPositionOfCell(3, 4));
        // A fifth of a cell is enough to start a drag, which the block then stops.
        _game.MovePointerTo(BoardTestGame.GetScreenPositionOfCell(3.2f, 4));
        DropListener listener = new(Blocks, owner: _game.Board);
        EventBus.Register(listener);
        // This call stops the drag, whose event reaches `OnEvent` and calls `Block` again before
        // the first call has returned. Both calls write `StoredBlock`, so disposing of it once
        // must leave no other block behind.
        listener.Block();
        EventBus.Unregister(listener);
        Assert.Equal((2, Nothing), (listener.BlockCount, item.AllowedInput));
        listener.StoredBlock!.Dispose();
        Assert.Equal(Drag, item.AllowedInput);
    }

    private sealed class DropListener(ItemInputBlocks blocks, Component owner) : IEventReceiver<BoardEvents.ItemDragStopped>
    {
        public IDisposable? StoredBlock;

        public int BlockCount { get; private set; }

        public void Block()
        {
            BlockCount++;
            blocks.Block(ref StoredBlock, owner, _ => Nothing);
        }

        public void OnEvent(BoardEvents.ItemDragStopped e) => Block();
    }

    [Fact]
    public void AChosenBoosterStillWorksAfterAPopupHasOpenedAndClosed()
    {
        _game.PutItem(MakeupLevel4, 3, 4);
        ChooseWand();
        PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "notice"));
        _game.RunFor(1);
        Assert.Equal(Nothing, _game.FindItem(3, 4)!.AllowedInput);
        PopupManager.Close<NoticePopup>();
        _game.RunFor(1);

        // The wand chosen before the popup is still in hand, so this tap lifts the item from level
        // 4 to 5.
        _game.Tap("3,4");
        _game.RunFor(4);
        Assert.Equal(MakeupLevel5, _game.GetItemCodeInCell(3, 4));
        _game.DragAndDrop(BoardTestGame.GetScreenPositionOfCell(3, 4), BoardTestGame.GetScreenPositionOfCell(3, 5));
        Assert.Equal(MakeupLevel5, _game.GetItemCodeInCell(3, 5));
    }

    /// <summary>The first restriction to end must not cancel the other one.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ATutorialStepAndABoosterRestrictTheItemsIndependently(bool doesStepEndFirst)
    {
        var target = _game.PutItem(MakeupLevel4, 3, 4);
        var other = _game.PutItem(HairLevel1, 5, 5);
        ChooseWand();
        _game.Tap("3,4");
        _game.RunFor(0.3f);
        // After 0.3 seconds the booster is still at work and blocks only its target. The waits of
        // 4 seconds below let it finish.
        Assert.Equal((Nothing, Drag), (target.AllowedInput, other.AllowedInput));

        var restrictions = TutorialController.Instance.InputRestrictions;
        restrictions.DisableAllItems();
        if (doesStepEndFirst)
        {
            restrictions.EnableItemsAndButtons();
            Assert.Equal((Nothing, Drag), (target.AllowedInput, other.AllowedInput));
            _game.RunFor(4);
        }
        else
        {
            _game.RunFor(4);
            // The booster is done by now, so it is the tutorial that still holds the items.
            Assert.Equal(Nothing, other.AllowedInput);
            restrictions.EnableItemsAndButtons();
        }
        Assert.Equal(MakeupLevel5, _game.GetItemCodeInCell(3, 4));
        Assert.All(_game.Board.Items, item => Assert.Equal(Drag, item.AllowedInput));
    }

    private void ChooseWand()
    {
        _game.Tap("Wand");
        _game.RunFor(0.3f);
    }
}
