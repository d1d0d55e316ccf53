/*
 * Lets five timed things run out under a clock that is ahead, then sets the clock right and checks
 * that they are back. Each entry of Things carries the screen it belongs to, a way to set its end
 * and a way to see it. The theory plays this through the screens with a closed and reopened game,
 * while the fact calls the steps on the board record directly.
 */
using Tests.TasksTests;

namespace Tests.StartupTests;

/// <summary>What a clock that ran ahead has ended in a closed game is there again as soon as the clock is right, without a change of screen.</summary>
public sealed class RunOutTests
{
    private const int Hour = 3600;

    /// <summary>Each runs for another hour; some are seen on the board and some at home.</summary>
    private static readonly (string Name, string Screen, Action<PlayedGame, long> RunUntil, Func<PlayedGame, bool> IsSeen)[] Things =
    [
        (
            "trade",
            "board",
            (game, end) =>
                game.Master.BoardEntity.Inventory.ArchiveTaskItems = [new(end / 1000, new ItemLinkID(1, 0)) { Activated = true }],
            _ => IsShown<ArchiveTaskScrollableIconPresenter>()
        ),
        (
            "customer",
            "board",
            (game, end) => game.Tasks.TimeLimitedTaskEntity!.TaskEndTime = end,
            game => game.CardOf(BoardTaskType.TimeLimited) is { TaskContainerRect.Active: true }
        ),
        (
            "unlimited energy",
            "board",
            (game, end) =>
                game.User.UnlimitedEnergyEntity = new()
                {
                    Active = true,
                    StartedTimeStampMs = end - 1,
                    Duration = 1,
                },
            game => game.User.UnlimitedEnergyEntity.Active
        ),
        (
            "full safe",
            "home",
            (game, end) =>
            {
                SafeCheats.FillSafe(180);
                // ShowPiggyOnStart and WaitingPiggyBankGems are cleared together with the new end
                // time, so that the full safe is in a known state before the game closes.
                var safe = game.User.PiggyBankEntity;
                (safe.FullPiggyBankPopupEndTime, safe.ShowPiggyOnStart, safe.WaitingPiggyBankGems) = (end, false, 0);
            },
            game => game.User.PiggyBankEntity is { PiggyBankTotalGemCount: 180, FullPiggyBankPopupEndTime: > 0 }
        ),
        (
            "starter pack",
            "home",
            (game, end) => game.Master.BoardEntity.GetShopEntity().StarterPackEntity.StarterPackFinishTime = end,
            _ => IsShown<StarterPackButtonController>()
        ),
    ];

    /// <summary>
    /// Every value of ahead is beyond the one hour that the things have left, so they have all run
    /// out when the game reopens.
    /// </summary>
    [Theory]
    [InlineData("board", 2 * Hour)]
    [InlineData("home", 2 * Hour)]
    // By then another customer has come.
    [InlineData("board", 72 * Hour)]
    // The date is set first, and the hour after it.
    [InlineData("home", 26 * Hour, 24 * Hour)]
    public void ItIsBackWhenTheClockIsRight(string screen, int ahead, int firstStep = 0)
    {
        using var game = new PlayedGame(developer: true);
        Bench.AlsoRun("Safe");
        game.ReturnAt(14, starterPack: true);
        LookAt("board");
        game.StepUntil(() => game.CardOf(BoardTaskType.TimeLimited) != null);
        // The end is one hour from now in milliseconds, 3,600,000 ahead. The trade stores seconds
        // and divides it by 1000.
        foreach (var thing in Things)
            thing.RunUntil(game, DateUtils.CurrentMillisecond() + Hour * 1000);
        EventBusRaiser.SaveBoard();

        game.Reopen(ahead);
        // Both screens are visited while the clock is wrong, so that each has had the chance to
        // clear away what ran out.
        LookAt("board");
        LookAt("home");
        // The customer is left out because after a long absence a new one may stand there, which
        // would look like the old one.
        Assert.DoesNotContain(Things, thing => thing.Name != "customer" && thing.IsSeen(game));
        // The screen under test is opened before the clock is corrected, because the things must
        // return to it without a change of screen.
        LookAt(screen);
        // The two steps add up to ahead. With 26 and 24 hours the clock goes back 24 hours, which
        // leaves it 2 hours ahead and the things still over, and then the last 2. Without a first
        // step the first pass moves it by 0.
        foreach (var step in new[] { firstStep, ahead - firstStep })
        {
            game.MoveClock(-step);
            App.NoticeSleep();
            game.Step(1);
        }
        Assert.All(Things.Where(thing => thing.Screen == screen), thing => Assert.True(thing.IsSeen(game), thing.Name));
        // Things of the other screen can be checked only after going there, so this comes after
        // the check without a screen change.
        LookAt(screen == "home" ? "board" : "home");
        Assert.All(Things.Where(thing => thing.Screen != screen), thing => Assert.True(thing.IsSeen(game), thing.Name));

        // Does nothing more if the screen is already open; otherwise taps the button that leads
        // there and waits for the screen's name.
        void LookAt(string other)
        {
            game.ListenFor(() => false);
            if (game.ScreenName == other)
                return;
            game.Tap(other == "home" ? "HomeButton" : "PlayButton");
            game.StepUntil(() => game.ScreenName == other);
            game.ListenFor(() => false);
        }
    }

    /// <summary>As in a start that is broken off before its board stands.</summary>
    [Fact]
    public void ATradeThatNobodyHasClearedAwayComesBackToo()
    {
        using var game = new PlayedGame().Start();
        var (record, now) = (game.Master.BoardEntity, DateUtils.CurrentMillisecond());
        record.Inventory.ArchiveTaskItems = [new(now / 1000 + Hour, new ItemLinkID(1, 0)) { Activated = true }];
        game.MoveClock(72 * Hour);
        // The order mirrors a clock that is found wrong and then corrected: doubt the time, note
        // what ran out, set the clock back, move the waits by the same amount and only then bring
        // things back. Clock moves are in seconds, those of the record in milliseconds.
        record.DoubtTimeSince(now, 72 * Hour * 1000L);
        record.NoteRunOut();
        game.MoveClock(-72 * Hour);
        record.MoveWaits(-72 * Hour * 1000L);
        record.BringBackRunOut();
        // The trade was never removed from the list, so Single also checks that bringing it back
        // does not add a second one.
        Assert.Equal(now / 1000 + Hour, Assert.Single(record.Inventory.ArchiveTaskItems).EndTimeSeconds);
    }

    /// <summary>
    /// A component that is missing from the tree gives null and so counts as not shown, like one on
    /// an inactive node.
    /// </summary>
    private static bool IsShown<T>()
        where T : Component => Node.Root.GetInChildren<T>()?.Node.IsActiveInTree == true;
}
