namespace Tests.AnalyticsTests;

/// <summary>What the service hears that knows which advertisement brought the player.</summary>
public sealed class AttributionTests : IDisposable
{
    private const int Day = 24 * 3600;

    private readonly PlayedGame _game = new();

    public AttributionTests()
    {
        _game.KeepJournal();
        _game.Start();
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void EveryTenDollarsAreReportedOnce()
    {
        Buy(950);
        Assert.Empty(Sent("purchase_"));
        Buy(2150);
        Buy(10);
        Assert.Equal(["purchase_10", "purchase_20", "purchase_30"], Sent("purchase_"));
    }

    [Fact]
    public void OfTheDaysOnlyTheFirstWeekTheFourteenthAndTheThirtiethCountEachOnce()
    {
        foreach (int days in new[] { 1, 0, 1, 8, 4, 0, 16 })
            _game.Reopen(days * Day + 60);
        Assert.Equal(["retention_day_1", "retention_day_2", "retention_day_14", "retention_day_30"], Sent("retention_"));
        Assert.Equal(["returning_day_2"], Sent("returning_"));
    }

    [Theory]
    [InlineData(15, 1.9, new[] { "level_completed_15_1day", "level_completed_15" })]
    [InlineData(15, 3.9, new[] { "level_completed_15_3days", "level_completed_15" })]
    [InlineData(15, 4.1, new[] { "level_completed_15" })]
    [InlineData(110, 90, new[] { "level_completed_110" })]
    [InlineData(111, 90, new string[0])]
    [InlineData(510, 90, new string[0])]
    public void ALevelIsReportedAndAnEarlyOneTwice(int level, double days, string[] reports)
    {
        _game.MoveClock(days * Day);
        _game.User.Level = level;
        EventBus<TaskEvent.LevelUpDismissed>.Raise(new(_game.User, default, IsEvent: false));
        Assert.Equal(reports, Sent("level_completed_"));
    }

    [Fact]
    public void TheAnswerIsTakenOnceAndFollowsTheRecord()
    {
        Assert.Equal("Organic", _game.Master.BoardEntity.AppsflyerEntity?.media_source);
        Assert.Equal("Organic", $"{VeskAttribute.GetAttribute("media_source")}");
        _game.Step(1);
        _game.Reopen();
        Assert.Single(_game.Journal!.Entries, entry => entry.Name == "af_conversion_data");
    }

    [Fact]
    public void APurchaseThatArrivesAfterARestartStillKnowsWhereItBegan()
    {
        PurchaseTriggerStore.Put("", "gems_2", "click_meta", level: 4);
        PurchaseTriggerStore.Put("tx", "gems_1", "board", level: 5);
        _game.Step(1);
        _game.Close();
        _game.Start();
        Assert.Equal("click_meta", PurchaseTriggerStore.Find("other", "gems_2")?.trigger);
        Assert.Equal(("board", 5), (PurchaseTriggerStore.Find("tx", "gems_2")!.trigger, PurchaseTriggerStore.Find("tx", "")!.level));

        for (int i = 0; i < 201; i++)
            PurchaseTriggerStore.Put("", $"{i}", "board", level: 5);
        Assert.Null(PurchaseTriggerStore.Find("", "0"));
        _game.MoveClock(15 * Day);
        PurchaseTriggerStore.Put("", "new", "board", level: 5);
        Assert.Null(PurchaseTriggerStore.Find("", "200"));
    }

    private static void Buy(int cents) =>
        EventBus<PurchaseEvent.PurchaseResult>.Raise(new("gems_1", IsSuccess: true, GlobalPrice: $"{cents}"));

    private IEnumerable<string> Sent(string prefix) =>
        _game.Journal!.Entries.Where(entry => entry.IsAttribution && entry.Name.StartsWith(prefix)).Select(entry => entry.Name);
}
