/*
 * Tests the queue of popups that open one after another. Popups are queued through PopupManager or
 * offered by a feature, NextPopup.Look opens the next one if it can and returns whether it did,
 * and the recorded events show order, reasons and reported steps.
 */
namespace Tests.PopupsTests;

public class QueueTests : PopupBench
{
    [Fact]
    public void What_waits_comes_in_turn_and_one_at_a_time()
    {
        var records = new Heard<ReportEvents.PopupStatusChanged>();
        foreach (string name in new[] { "first", "second", "third" })
            PopupManager.OpenWhenIdle<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", name));
        NextPopup.Look();
        // The first popup is open now, so a second look must open nothing.
        Assert.False(NextPopup.Look());

        foreach (string name in new[] { "first", "second", "third" })
        {
            // From the second pass on, this popup has opened by itself after the tap that closed
            // the one before it.
            Assert.Equal([name], OpenNames);
            Game.RunFor(2);
            Game.Tap("NoticePopup/CloseButton");
        }

        Assert.Empty(OpenNames);
        Assert.Equal(
            "+first -first +second -second +third -third",
            string.Join(' ', records.Select(record => (record.IsClosed ? "-" : "+") + record.Name))
        );
        Assert.All(records, record => Assert.Equal("auto_gameplay", record.Reason));
        Assert.All(records.Where(record => record.IsClosed), record => Assert.InRange(record.Duration, 2000, 2300));
    }

    /// <summary>
    /// The request is built anew at each look and reads the captured variable, so changing the
    /// screen is enough and the feature need not be added again.
    /// </summary>
    [Fact]
    public void What_a_feature_has_to_say_waits_for_its_screen()
    {
        var screen = ScreenType.Meta;
        Teller.Add(() => new(PopupPriority.News, () => Notice("news")) { RequiredScreen = screen });
        Assert.Equal((false, false), (PopupManager.WillPopupOpen(), NextPopup.Look()));
        screen = ScreenType.Gameplay;
        Assert.Equal((true, true), (PopupManager.WillPopupOpen(), NextPopup.Look()));
        Assert.Equal(["news"], OpenNames);
    }

    /// <summary>
    /// Items are removed by the interface their popup class implements, so the notice stays queued.
    /// </summary>
    [Fact]
    public void A_purchase_forgets_what_was_to_return_after_the_shop_but_no_gift()
    {
        PopupManager.OpenWhenIdle<EnergyPopup>(popup => popup.Initialize());
        PopupManager.OpenWhenIdle<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "gift"));
        PopupManager.RemoveFromQueue<IReopensAfterShop>();
        Assert.Equal((false, true), (PopupManager.IsQueued<EnergyPopup>(), PopupManager.IsQueued<NoticePopup>()));
    }

    /// <summary>Whoever leaves in the middle of the chain has not come to its end.</summary>
    [Theory]
    [InlineData(false, PopupFunnelState.Paused)]
    [InlineData(true, PopupFunnelState.Finished)]
    public void AChainThatIsCutShortIsReportedOnce(bool goesToAnEvent, PopupFunnelState end)
    {
        PopupManager.Initialize(Service);
        var steps = new Heard<ReportEvents.PopupStepReached>();
        Later("a");
        Later("b");
        NextPopup.Look();
        Service.OnBackgroundClicked();
        NextPopup.Look();
        // The second pass repeats the same interruption while "b" is still open and must add no
        // further step. A pause of the application ends the chain as Paused, a change from the
        // main scene to the event scene as Finished.
        for (int times = 0; times < 2; times++)
            if (goesToAnEvent)
                PopupManager.OnSceneChanged(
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
        var steps = new Heard<ReportEvents.PopupStepReached>();
        Later("a");
        Later("b");
        NextPopup.Look();
        for (int closed = 0; closed < 2; closed++)
        {
            Service.OnBackgroundClicked();
            // Nobody calls Look here: the game itself opens "b" in this time after "a" was closed.
            Game.RunFor(0.1f);
        }
        // Comes after the chain has ended and must not appear among its steps.
        Later("late");
        NextPopup.Look();
        Assert.Equal([new(PopupFunnelState.Tracking, 1, "a"), new(PopupFunnelState.Finished, 2, "b")], steps);
    }
}
