namespace Tests.PopupsTests;

public class ItemPopupTests : PopupBench
{
    [Fact]
    public void A_loading_popup_that_is_closed_while_it_opens_leaves_the_board_playable()
    {
        var item = Game.PutItem("11_1", 3, 3);
        ShopLoadingPopup.Open(onCancelled: () => { });
        ShopLoadingPopup.Open(onCancelled: () => { });
        Game.RunFor(0.1f);
        Assert.Equal((1, true), (PopupManager.GetActivePopupCount(), Pointer.IsBlocked));

        PopupManager.Close<ShopLoadingPopup>();
        Assert.False(Pointer.IsBlocked);
        Notice("result");
        Game.RunFor(1);
        Game.Tap("NoticePopup/CloseButton");
        Game.RunFor(0.3f);

        var home = Camera.WorldToScreen(item.Node.WorldPosition);
        Game.Press(home);
        Game.MoveTo(home + new Vector2(0, 200));
        Assert.Equal(DraggableItem.DragStatus.DRAGGING, item.Node.GetComponent<DraggableItem>()!.CurrentDragStatus);
    }

    [Fact]
    public void Bursting_a_bubble_takes_its_item_and_reports_the_whole_seconds_left()
    {
        var pops = new Heard<ReportEvents.BubblePopped>();
        var item = Bubble(42_700);
        var cell = item.GetPosition();
        PopupManager.FindActivePopup<BubblePopPopup>()!.OnConfirmClicked();
        Game.RunFor(1);
        Assert.Equal((42, "pin"), (Assert.Single(pops).RemainingSeconds, pops[0].Reason));
        Assert.NotEqual(11, cell.Item?.Entity.SetID);
        Assert.Empty(OpenNames);
    }

    [Fact]
    public void The_question_about_a_bubble_leaves_with_the_bubble_but_finishes_opening_first()
    {
        Bubble(100);
        Game.RunFor(0.3f);
        Assert.Equal(["bubble_pin_11_3"], OpenNames);
        Game.RunFor(0.3f);
        Assert.Empty(OpenNames);
        Assert.False(Pointer.IsBlocked);
    }

    [Theory]
    [InlineData(false, 2.3f)]
    [InlineData(true, 1.1f)]
    public void The_energy_banner_hands_over_to_the_energy_popup_and_sooner_after_a_tap(bool tap, float seconds)
    {
        OutOfEnergyBannerPopup.Open();
        if (tap)
            Game.Tap(Screen.Size / 2);
        Game.RunFor(seconds - 0.5f);
        Assert.False(PopupManager.IsPopupActive<EnergyPopup>());
        Game.RunFor(0.5f);
        Assert.IsType<EnergyPopup>(Assert.Single(PopupManager.GetActivePopups()));
    }

    private ItemController Bubble(long milliseconds)
    {
        var item = Game.PutItem("11_3", 3, 3);
        (item.Entity.IsBubbled, item.Entity.BubbleFinishAtTick) = (true, DateUtils.GetCurrentMilliseconds() + milliseconds);
        PopupManager.Open<BubblePopPopup>(popup => popup.Initialize(item), isAutomatic: true);
        return item;
    }
}
