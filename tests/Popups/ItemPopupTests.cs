namespace Tests.PopupsTests;

public class ItemPopupTests : PopupTestBase
{
    private const string EyePencilCode = "11_1",
        LipstickCode = "11_3";

    [Fact]
    public void ClosingALoadingPopupWhileItOpensLeavesTheBoardPlayable()
    {
        var item = Game.PutItem(EyePencilCode, 3, 3);
        ShopLoadingPopup.Open(onCancelled: () => { });
        ShopLoadingPopup.Open(onCancelled: () => { });
        Game.RunFor(0.1f);
        Assert.Equal(1, PopupManager.GetActivePopupCount());
        Assert.True(Pointer.IsBlocked);

        PopupManager.Close<ShopLoadingPopup>();
        Assert.False(Pointer.IsBlocked);
        OpenNotice("result");
        Game.RunFor(1);
        Game.Tap("NoticePopup/CloseButton");
        Game.RunFor(0.3f);

        var home = Camera.WorldToScreen(item.Node.WorldPosition);
        Game.PressPointer(home);
        Game.MovePointerTo(home + new Vector2(0, 200));
        Assert.Equal(DraggableItem.DragStatus.DRAGGING, item.Node.GetComponent<DraggableItem>()!.CurrentDragStatus);
    }

    [Fact]
    public void BurstingABubbleRemovesItsItemAndReportsTheRemainingSeconds()
    {
        var pops = new RecordedEvents<ReportEvents.BubblePopped>();
        var item = OpenBubblePopup(millisecondsLeft: 42_700);
        var cell = item.GetBoardPosition();
        PopupManager.FindActivePopup<BubblePopPopup>()!.OnConfirmClicked();
        Game.RunFor(1);
        Assert.Equal((42, "pin"), (Assert.Single(pops).RemainingSeconds, pops[0].Reason));
        Assert.NotEqual(ItemSetIDs.MakeUp, cell.Item?.Entity.SetID);
        Assert.Empty(OpenPopupNames);
    }

    [Fact]
    public void ThePopupAboutABubbleClosesWithTheBubbleButFinishesOpeningFirst()
    {
        OpenBubblePopup(millisecondsLeft: 100);
        Game.RunFor(0.3f);
        Assert.Equal([$"bubble_pin_{LipstickCode}"], OpenPopupNames);
        Game.RunFor(0.3f);
        Assert.Empty(OpenPopupNames);
        Assert.False(Pointer.IsBlocked);
    }

    [Theory]
    [InlineData(false, 2.3f)]
    [InlineData(true, 1.1f)]
    public void TheEnergyPopupFollowsTheOutOfEnergyBannerAndComesSoonerAfterATap(bool hasTapped, float seconds)
    {
        OutOfEnergyBannerPopup.Open();
        if (hasTapped)
            Game.Tap(Screen.Size / 2);
        Game.RunFor(seconds - 0.5f);
        Assert.False(PopupManager.IsPopupActive<EnergyPopup>());
        Game.RunFor(0.5f);
        Assert.IsType<EnergyPopup>(Assert.Single(PopupManager.GetActivePopups()));
    }

    private ItemController OpenBubblePopup(long millisecondsLeft)
    {
        var item = Game.PutItem(LipstickCode, 3, 3);
        (item.Entity.IsBubbled, item.Entity.BubbleFinishAtTick) = (true, DateUtils.GetCurrentUnixMilliseconds() + millisecondsLeft);
        PopupManager.Open<BubblePopPopup>(popup => popup.Initialize(item), isAutomatic: true);
        return item;
    }
}
