using static VevazAzovaz.Popups.PopupOpeningType;

namespace Tests.PopupsTests;

public class QueueTests : PopupBench
{
    [Fact]
    public void Queued_popups_follow_each_other_by_type_then_layer_then_order()
    {
        var records = new Heard<FirebaseEvent.ScreenStatus>();
        Queue("fourth", AutoPopup, PriorityLayer.RecurringEvent, 40);
        Queue("third", AutoPopup, PriorityLayer.RecurringEvent, 20);
        Queue("second", AutoPopup, PriorityLayer.NewUI, 900);
        Queue("first", Triggered, PriorityLayer.RecurringEvent, 1000);
        PopupManager.InvokePopups();

        foreach (string name in new[] { "first", "second", "third", "fourth" })
        {
            Assert.Equal([name], OpenNames);
            Game.Step(2);
            Game.Tap("NoticePopup/CloseButton");
        }

        Assert.Empty(OpenNames);
        Assert.Equal(
            "+first -first +second -second +third -third +fourth -fourth",
            string.Join(' ', records.Select(record => (record.IsDismiss ? "-" : "+") + record.Name))
        );
        Assert.All(records, record => Assert.Equal("auto_gameplay", record.Trigger));
        Assert.All(records.Where(record => record.IsDismiss), record => Assert.InRange(record.Duration, 2000, 2300));
    }

    [Fact]
    public void Only_the_automatic_pass_minds_an_open_popup_and_validity()
    {
        Queue("stale", Triggered).ValidAction = () => false;
        Assert.False(PopupManager.InvokePopups());

        Notice("open");
        Queue("forced", ForceTrigger);
        Queue("auto", AutoPopup);
        Assert.False(PopupManager.InvokePopups());
        PopupManager.InvokeTriggerPopups();
        PopupManager.InvokeTriggerPopups();
        PopupManager.InvokeForceTriggerPopups();
        Assert.Equal(["open", "stale", "forced"], OpenNames);
        Assert.True(PopupManager.WillPopupOpen());
    }

    [Fact]
    public void A_request_waits_for_its_screen_and_its_gate_until_its_feature_withdraws_it()
    {
        bool gate = false;
        var atHome = Queue("home", Triggered);
        atHome.AvailableOnGameScenes = PopupRequestHelper.OnlyMeta;
        Queue("gated", AutoPopup).CanBeOpenedAction = () => gate;
        Assert.False(PopupManager.InvokePopups());
        gate = true;
        PopupManager.InvokePopups();
        Assert.Equal(["gated"], OpenNames);

        Assert.Equal((true, false), (PopupManager.HasPopupRequest(PopupType.Settings), PopupManager.WillPopupOpen()));
        PopupManager.RemoveRequest(PopupType.Settings);
        Assert.False(PopupManager.HasPopupRequest(PopupType.Settings));
    }

    [Fact]
    public void A_purchase_forgets_what_was_to_return_after_the_shop_but_no_offer_of_the_archive()
    {
        PopupManager.EnqueueEnergyPopup();
        PopupManager.EnqueueArchivePopup(Live.Chains.GetItemLink(1)!);
        PopupManager.RemoveRequestForceTriggers();
        Assert.Equal((false, true), (PopupManager.HasPopupRequest(PopupType.Energy), PopupManager.HasPopupRequest(PopupType.ArchiveTask)));
    }

    [Theory]
    [InlineData(2)]
    [InlineData(3)]
    public void The_pass_after_a_landed_reward_does_not_hold_the_player_up(int featureID)
    {
        var origin = LocationHandler.Get().AddLocationSelf<RecurringEventLocation>().SetFeatureID(featureID);
        PopupManager.InvokePopupsTryBlockInputWithDelay(new() { locationHandler = origin });
        Assert.Equal((featureID != 2, false), (ScreenInput.IsBusy, Pointer.Blocked));
        Game.Step(0.4f);
        Assert.False(ScreenInput.IsBusy);
    }

    [Fact]
    public void The_first_chain_of_a_run_is_reported_from_its_start_to_its_end()
    {
        PopupManager.Initialize(Service);
        var steps = new Heard<FirebaseEvent.PopupFunnel>();
        PopupManager.TriggerRequestIfExists(PopupType.ArchiveTask);
        Queue("a", Triggered);
        Queue("b", AutoPopup);
        PopupManager.InvokePopups();
        for (int closed = 0; closed < 2; closed++)
        {
            Service.DismissLatestPopup(new());
            Game.Step(0.1f);
        }
        Queue("late", AutoPopup);
        PopupManager.InvokePopups();
        Assert.Equal([new(PopupFunnelState.Tracking, 1, "a"), new(PopupFunnelState.Finished, 2, "b")], steps);
    }
}
