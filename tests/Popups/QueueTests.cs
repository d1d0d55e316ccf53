namespace Tests.PopupsTests;

public class QueueTests : PopupBench
{
    [Fact]
    public void What_waits_comes_in_turn_and_one_at_a_time()
    {
        var records = new Heard<ReportEvent.ScreenStatus>();
        foreach (string name in new[] { "first", "second", "third" })
            PopupManager.OpenLater<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", name));
        NextPopup.Look();
        Assert.False(NextPopup.Look());

        foreach (string name in new[] { "first", "second", "third" })
        {
            Assert.Equal([name], OpenNames);
            Game.Step(2);
            Game.Tap("NoticePopup/CloseButton");
        }

        Assert.Empty(OpenNames);
        Assert.Equal(
            "+first -first +second -second +third -third",
            string.Join(' ', records.Select(record => (record.IsDismiss ? "-" : "+") + record.Name))
        );
        Assert.All(records, record => Assert.Equal("auto_gameplay", record.Trigger));
        Assert.All(records.Where(record => record.IsDismiss), record => Assert.InRange(record.Duration, 2000, 2300));
    }

    [Fact]
    public void What_a_feature_has_to_say_waits_for_its_screen()
    {
        var screen = ScreenType.Meta;
        Teller.Add(() => new(PopupPriority.News, () => Notice("news")) { Screen = screen });
        Assert.Equal((false, false), (PopupManager.WillPopupOpen(), NextPopup.Look()));
        screen = ScreenType.Gameplay;
        Assert.Equal((true, true), (PopupManager.WillPopupOpen(), NextPopup.Look()));
        Assert.Equal(["news"], OpenNames);
    }

    [Fact]
    public void A_purchase_forgets_what_was_to_return_after_the_shop_but_no_gift()
    {
        PopupManager.OpenLater<EnergyPopup>(popup => popup.Initialize());
        PopupManager.OpenLater<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "gift"));
        PopupManager.Forget<IReturnsAfterShop>();
        Assert.Equal((false, true), (PopupManager.IsWaiting<EnergyPopup>(), PopupManager.IsWaiting<NoticePopup>()));
    }

    /// <summary>Whoever leaves in the middle of the chain has not come to its end.</summary>
    [Theory]
    [InlineData(false, PopupFunnelState.Paused)]
    [InlineData(true, PopupFunnelState.Finished)]
    public void AChainThatIsCutShortIsReportedOnce(bool goesToAnEvent, PopupFunnelState end)
    {
        PopupManager.Initialize(Service);
        var steps = new Heard<ReportEvent.PopupFunnel>();
        Later("a");
        Later("b");
        NextPopup.Look();
        Service.TapBeside();
        NextPopup.Look();
        for (int times = 0; times < 2; times++)
            if (goesToAnEvent)
                PopupManager.HandleOnSceneTranssion(
                    new() { PreviousSceneIndex = GameScene.MainSceneIndex, SceneIndex = GameScene.EventSceneIndex }
                );
            else
                PopupManager.OnApplicationPause();
        Assert.Equal([new(PopupFunnelState.Tracking, 1, "a"), new(end, 2, "b")], steps);
    }

    [Fact]
    public void The_first_chain_of_a_run_is_reported_from_its_start_to_its_end()
    {
        PopupManager.Initialize(Service);
        var steps = new Heard<ReportEvent.PopupFunnel>();
        Later("a");
        Later("b");
        NextPopup.Look();
        for (int closed = 0; closed < 2; closed++)
        {
            Service.TapBeside();
            Game.Step(0.1f);
        }
        Later("late");
        NextPopup.Look();
        Assert.Equal([new(PopupFunnelState.Tracking, 1, "a"), new(PopupFunnelState.Finished, 2, "b")], steps);
    }
}
