using Newtonsoft.Json;
using Tests.ModelTests;

namespace Tests.RewardsTests;

public sealed class WalletTests : ModelTestBase
{
    [Fact]
    public void EachChangeOfACurrencyIsReportedWithItsAmountAndReason()
    {
        var (gems, gemsSpent) = (new RecordedEvents<ReportEvents.GemsReceived>(), new RecordedEvents<ReportEvents.GemsSpent>());
        var (coins, coinsSpent) = (new RecordedEvents<ReportEvents.CoinsReceived>(), new RecordedEvents<ReportEvents.CoinsSpent>());
        Wallet.Add(CollectableType.Gem, 9, [("chest", 2), ("task", 7)], boardWeek: null);
        Wallet.Add(CollectableType.Coin, 50, "task");
        Assert.True(Wallet.TrySpend(CollectableType.Gem, 4, "refill"));
        Assert.True(Wallet.TrySpend(CollectableType.Coin, 20, "makeover"));
        // A purchase that fails is not reported.
        Assert.False(Wallet.TrySpend(CollectableType.Coin, User.Coin + 1, "dream"));
        Assert.Equal([("chest", 2f), ("task", 7f)], gems.Select(report => (report.Reason, report.Amount)));
        Assert.Equal([("task", 50f)], coins.Select(report => (report.Reason, report.Amount)));
        Assert.Equal([("refill", 4)], gemsSpent.Select(report => (report.Reason, report.Amount)));
        Assert.Equal([("makeover", 20)], coinsSpent.Select(report => (report.Reason, report.Amount)));
    }

    [Fact]
    public void EachKindOfCurrencyIsSaved() => Assert.All(Enum.GetValues<CollectableType>(), currency =>
        {
            var before = JsonConvert.SerializeObject(User);
            Wallet.Add(currency, 1, "task");
            Assert.NotEqual(before, JsonConvert.SerializeObject(User));
        });

    [Fact]
    public void AMergedItemHasTheHistoryOfBothItems()
    {
        static RewardHistoryEntity CreateHistory(string source) =>
            RewardHistoryEntity.CreateFromRecord(RewardHistoryRecord.CreateForOneItem(new(11, 1), source));
        var merged = RewardHistoryEntity.Combine(
            RewardHistoryEntity.Combine(CreateHistory("calendar"), CreateHistory("wheel")),
            CreateHistory("")
        );
        Assert.Equal(["calendar", "wheel", "ndf"], merged.HistoryRecordList.Select(piece => piece.Trigger));
    }
}
