/*
 * Checks the wallet together with the analytics reports, rewards and save data that depend on it.
 * Calls go through the current game's player, whose balances are then read from `User`, while
 * recorders or a receiver on the event bus observe the reports. Two tests force a failure: one in
 * a report, which must not stop the rewards, and one inside a save change, which must undo it. The
 * last test needs no wallet and follows item histories through repeated merges.
 */
using Newtonsoft.Json;
using Tests.ModelTests;
using static Tests.ItemCodes;

namespace Tests.RewardsTests;

public sealed class WalletTests : GameModelTestBase
{
    [Fact]
    public void EachGainOfACurrencyIsReportedWithItsAmountAndReason()
    {
        // Both recorders exist before the first wallet call, so the reports caused by `Add` can
        // reach them.
        var gemReports = new RecordedBusEvents<AnalyticsEvents.GemsReceived>();
        var coinReports = new RecordedBusEvents<AnalyticsEvents.CoinsReceived>();
        // The total of 9 gems is made up of two parts, 2 and 7, and each part gets its own report.
        // The coins below use the overload with a single reason and give one report of 50.
        CurrentGame.Player!.Wallet.Add(CollectableType.Gem, 2 + 7, [("chest", 2), ("task", 7)], boardWeek: null);
        CurrentGame.Player!.Wallet.Add(CollectableType.Coin, 50, "task");

        Assert.Equal([("chest", 2f), ("task", 7f)], gemReports.Select(report => (report.Reason, report.Amount)));
        Assert.Equal([("task", 50f)], coinReports.Select(report => (report.Reason, report.Amount)));
    }

    [Fact]
    public void EachSuccessfulPurchaseIsReportedWithItsPriceAndReason()
    {
        var gemReports = new RecordedBusEvents<AnalyticsEvents.GemsSpent>();
        var coinReports = new RecordedBusEvents<AnalyticsEvents.CoinsSpent>();
        CurrentGame.Player!.Wallet.Add(CollectableType.Gem, 9, "task");
        CurrentGame.Player!.Wallet.Add(CollectableType.Coin, 50, "task");
        Assert.True(CurrentGame.Player!.Wallet.TrySpend(CollectableType.Gem, 4, "refill"));
        Assert.True(CurrentGame.Player!.Wallet.TrySpend(CollectableType.Coin, 20, "makeover"));
        // One coin more than the current balance is the smallest price that must be refused. The
        // expected coin reports below hold only the 20 for the makeover, so a refused purchase
        // must not be reported.
        int tooManyCoins = User.Coin + 1;
        Assert.False(CurrentGame.Player!.Wallet.TrySpend(CollectableType.Coin, tooManyCoins, "dream"));

        Assert.Equal([("refill", 4)], gemReports.Select(report => (report.Reason, report.Amount)));
        Assert.Equal([("makeover", 20)], coinReports.Select(report => (report.Reason, report.Amount)));
    }

    private sealed class FailingReport : IEventReceiver<AnalyticsEvents.GemsReceived>
    {
        /// <summary>
        /// The message is the class name, the same text that the test sets as the expected error.
        /// </summary>
        public void OnEvent(AnalyticsEvents.GemsReceived e) => throw new InvalidOperationException(nameof(FailingReport));
    }

    [Fact]
    public void IfTheReportOfARewardFailsAllRewardsAreStillGranted()
    {
        Engine.ExpectedErrorText = nameof(FailingReport);
        EventBus.Register(new FailingReport());
        var (gems, coins) = (User.Gem, User.Coin);
        // The gems come first and their report throws. The coins after them show that granting
        // goes on past the failure.
        RewardEntry[] rewards =
        [
            .. new[] { CollectableType.Gem, CollectableType.Coin }.Select(kind => RewardEntry.CreateForCurrency((int)kind, 5)),
        ];
        Assert.Equal(2, rewards.GrantReward("task").Rewards.Count);
        Assert.Equal((gems + 5, coins + 5), (User.Gem, User.Coin));
    }

    /// <summary>Marking a reward as claimed and granting it are two steps. If the second one fails, the first one is undone.</summary>
    [Fact]
    public void AChangeOfTheSaveThatFailsHalfwayChangesNothing()
    {
        // Comparing the whole serialized save also reveals leftovers in values other than the gems
        // and the spin level.
        var before = JsonConvert.SerializeObject(User);
        Assert.Throws<InvalidOperationException>(() =>
            CurrentGame.ChangeSaveOrRestore(() =>
            {
                // Both changes happen before the exception, so there is something to undo. The
                // exception must still reach the caller, as `Assert.Throws` requires.
                User.DailyJackpotSpinLevel++;
                CurrentGame.Player!.Wallet.Add(CollectableType.Gem, 5, "task");
                throw new InvalidOperationException();
            })
        );
        Assert.Equal(before, JsonConvert.SerializeObject(User));
    }

    [Fact]
    public void EachKindOfCurrencyIsSaved() => Assert.All(Enum.GetValues<CollectableType>(), currency =>
        {
            // The snapshot is taken anew for each currency. Otherwise the change made for an
            // earlier currency would hide one that isn't saved.
            var before = JsonConvert.SerializeObject(User);
            CurrentGame.Player!.Wallet.Add(currency, 1, "task");
            Assert.NotEqual(before, JsonConvert.SerializeObject(User));
        });

    [Fact]
    public void AMergedItemHasTheHistoryOfAllItemsThatWereMergedIntoIt()
    {
        var merged = ItemOriginHistoryEntity.CombineHistories(CreateHistory("calendar"), CreateHistory("wheel"));
        var itemWithoutSource = CreateHistory(source: "");
        var mergedAgain = ItemOriginHistoryEntity.CombineHistories(merged, itemWithoutSource);

        const string UnknownSource = "ndf";
        // The merged history keeps the order of its arguments, and the item without a source still
        // counts as a record of its own.
        Assert.Equal(["calendar", "wheel", UnknownSource], mergedAgain.HistoryRecordList.Select(source => source.Trigger));

        static ItemOriginHistoryEntity CreateHistory(string source) =>
            ItemOriginHistoryEntity.CreateFromRecord(ItemOriginRecord.CreateForOneItem(new(MakeupSetId, 1), source));
    }
}
