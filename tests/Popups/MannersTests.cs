using Tests.ScreensTests;

namespace Tests.PopupsTests;

/// <summary>What opens by itself as the player comes home.</summary>
public class MannersTests : ScreenTest
{
    public MannersTests()
    {
        Arrange(user => user.Level = 3);
        PopupManager.RemoveRequest(Enum.GetValues<PopupType>());
    }

    [Fact]
    public void Two_come_at_a_time_news_before_the_daily_and_offers_last_and_none_is_lost()
    {
        Queue(PopupType.EndlessTreasure, PopupType.DailyChallenge, PopupType.RecurringEventFinished, PopupType.SeasonPass);
        Queue(PopupType.SeasonPass);
        Assert.Equal("SeasonPass RecurringEventFinished", ComeHome());
        Assert.Equal("DailyChallenge EndlessTreasure", ComeHome());
        Assert.Equal("", ComeHome());

        Game.Minimise(3600);
        Assert.Equal("SeasonPass", ComeHome());
    }

    [Fact]
    public void The_days_gift_goes_before_news_that_leads_into_a_lesson()
    {
        Queue(PopupType.DailyChallenge, PopupType.Calendar);
        Queue(PopupType.RecurringEventStart).Lesson = TutorialIndex.PinataParty;
        Assert.Equal("Calendar RecurringEventStart", ComeHome());
    }

    [Fact]
    public void The_days_gift_is_not_lost_on_a_day_with_much_news()
    {
        Queue(PopupType.Calendar, PopupType.SeasonPass, PopupType.BoardEvent, PopupType.RecurringEventFinished);
        Assert.Equal("SeasonPass Calendar", ComeHome());
        Assert.Equal("BoardEvent RecurringEventFinished", ComeHome());
    }

    [Fact]
    public void On_the_way_home_nothing_opens_before_she_is_there()
    {
        Queue(PopupType.SeasonPass);
        Game.Tap("HomeButton");
        Assert.False(PopupManager.InvokePopups());
        Assert.Equal("none", Game.PopupName);
        Settle();
        Assert.Equal("auto_meta", PopupManager.GetActivePopup()!.GetTrigger());
    }

    [Fact]
    public void Offers_come_one_at_a_time()
    {
        Queue(PopupType.EndlessTreasure, PopupType.OrlansSafe, PopupType.SegmentedDailyBundle);
        Assert.Equal(3, new[] { ComeHome(), ComeHome(), ComeHome() }.Distinct().Count(met => met != "" && !met.Contains(' ')));
    }

    [Fact]
    public void What_the_player_or_a_reward_leads_to_is_not_held_back()
    {
        Queue(PopupType.DailyChallenge, PopupType.SeasonPass, PopupType.BoardEvent);
        Queue(PopupType.RecurringEventFinished).ComesByItself = false;
        Assert.Equal("RecurringEventFinished SeasonPass BoardEvent", ComeHome());
    }

    [Fact]
    public void Two_features_that_share_a_kind_are_both_heard_and_what_waits_for_tomorrow_is_nothing_to_wait_for()
    {
        PopupManager.Queue<QuitPopup>(PriorityLayer.Calendar, _ => { });
        PopupManager.Queue<NoticePopup>(PriorityLayer.SeasonPass, popup => popup.Initialize("key_ok", "key_ok", "other"));
        PopupManager.Queue<QuitPopup>(PriorityLayer.Calendar, _ => { });
        Assert.False(PopupManager.WillPopupOpen());
        Tap("HomeButton");
        Assert.Equal(("quit", true), (PopupManager.GetActivePopup()!.GetName(), PopupManager.WillPopupOpen()));
        Game.PressKey(Key.Escape);
        Settle();
        Assert.Equal(("other", false), (PopupManager.GetActivePopup()!.GetName(), PopupManager.WillPopupOpen()));
    }

    [Fact]
    public void A_purchase_is_followed_by_peace()
    {
        Queue(PopupType.SeasonPass);
        PopupManager.Manners.Purchased();
        Assert.Equal("", ComeHome());
        Game.Step(10);
        Assert.Equal("SeasonPass", ComeHome());
    }

    private static QueuedRequest Queue(params PopupType[] kinds)
    {
        QueuedRequest? last = null;
        foreach (var kind in kinds)
        {
            last = PopupRequestFactory.CreateEnqueuePopupRequestAutoPopup(kind, () =>
                PopupManager.Service.PopupFactory.ShowNotice("key_ok", "key_ok", kind.ToString())
            );
            PopupManager.Enqueue(last);
        }
        return last!;
    }

    /// <summary>Closes whatever opens, and goes back to the board.</summary>
    private string ComeHome()
    {
        Settle();
        if (Game.ScreenName == "home")
            Tap("PlayButton");
        Tap("HomeButton");
        List<string> met = [];
        while (PopupManager.GetActivePopup() is { } popup)
        {
            met.Add(popup.GetName());
            Tap("NoticePopup/CloseButton");
        }
        return string.Join(' ', met);
    }
}
