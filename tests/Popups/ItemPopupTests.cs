namespace Tests.PopupsTests;

public class ItemPopupTests : PopupBench
{
    [Fact]
    public void A_loading_popup_that_is_closed_while_it_opens_leaves_the_board_playable()
    {
        var item = Game.Put("11_1", 3, 3);
        ShopLoadingPopup.Open(leave: () => { });
        ShopLoadingPopup.Open(leave: () => { });
        Game.Step(0.1f);
        Assert.Equal((1, true), (PopupManager.GetActivePopupCount(), Pointer.Blocked));

        PopupManager.Close<ShopLoadingPopup>();
        Assert.False(Pointer.Blocked);
        Notice("result");
        Game.Step(1);
        Game.Tap("NoticePopup/CloseButton");
        Game.Step(0.3f);

        var home = Camera.ToScreen(item.Node.WorldPosition);
        Game.Press(home);
        Game.MoveTo(home + new Vector2(0, 200));
        Assert.Equal(DraggableItem.Status.DRAGGING, item.Node.Get<DraggableItem>()!.MoveStatus);
    }

    [Fact]
    public void Bursting_a_bubble_takes_its_item_and_reports_the_whole_seconds_left()
    {
        var pops = new Heard<ReportEvent.BubbleItemPop>();
        var item = Bubble(42_700);
        var cell = item.GetPosition();
        PopupManager.GetActivePopup<BubblePopPopup>()!.ConfirmClicked();
        Game.Step(1);
        Assert.Equal((42, "pin"), (Assert.Single(pops).RemainingTime, pops[0].Trigger));
        Assert.NotEqual(11, cell.Item?.Entity.SetID);
        Assert.Empty(OpenNames);
    }

    [Fact]
    public void The_question_about_a_bubble_leaves_with_the_bubble_but_finishes_opening_first()
    {
        Bubble(100);
        Game.Step(0.3f);
        Assert.Equal(["bubble_pin_11_3"], OpenNames);
        Game.Step(0.3f);
        Assert.Empty(OpenNames);
        Assert.False(Pointer.Blocked);
    }

    [Theory]
    [InlineData(false, 2.3f)]
    [InlineData(true, 1.1f)]
    public void The_energy_banner_hands_over_to_the_energy_popup_and_sooner_after_a_tap(bool tap, float seconds)
    {
        EnergyPrePopup.Open();
        if (tap)
            Game.Tap(Screen.Size / 2);
        Game.Step(seconds - 0.5f);
        Assert.False(PopupManager.IsPopupActive<EnergyPopup>());
        Game.Step(0.5f);
        Assert.IsType<EnergyPopup>(Assert.Single(PopupManager.GetActivePopups()));
    }

    private ItemController Bubble(long milliseconds)
    {
        var item = Game.Put("11_3", 3, 3);
        (item.Entity.IsBubbled, item.Entity.BubbleFinishAtTick) = (true, DateUtils.CurrentMillisecond() + milliseconds);
        PopupManager.Open<BubblePopPopup>(popup => popup.Initialize(item), byItself: true);
        return item;
    }
}
