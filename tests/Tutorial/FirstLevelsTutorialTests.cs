/*
 * Plays the opening of the game in a headless TutorialTestGame and checks which tutorial steps
 * appear, in what order, and what the player can do meanwhile. A test creates its own game,
 * prepares level, coins or completed steps, sends taps and drags, and lets game time pass with
 * RunFor, RunUntil or the auto player before it looks at the result. Preparation comes before the
 * start, restart or screen change that should react to it. Some checks also go through static
 * state such as TutorialController.Instance, CurrentGame and the tutorial switch of HeadlessGame,
 * so they depend on the game that is running at that moment.
 */
using static Tests.ItemCodes;
using Step = RibbonRoom.TutorialStepId;

namespace Tests.TutorialTests;

public sealed class FirstLevelsTutorialTests
{
    /// <summary>Steps 22 to 26, 38 and 39 no longer exist. Step 27 is <see cref="Step.TwoGoals"/>.</summary>
    private const int FirstStepOfRemovedTutorialPart = 22,
        LastStepOfRemovedTutorialPart = 26;

    /// <summary>
    /// The order is part of the check: the list is compared as a sequence with the steps that were
    /// seen, so moving an entry changes what the test demands. Steps that are missing here, such as
    /// Step.Avatar, are filtered out before the comparison and need a check of their own.
    /// </summary>
    private static readonly Step[] StepsToLevelThree =
    [
        Step.FirstMerge,
        Step.SecondMerge,
        Step.FirstCustomer,
        Step.FirstDelivery,
        Step.FirstSpawner,
        Step.MergeLipstick,
        Step.SecondDelivery,
        Step.ReadCard,
        Step.SpawnHairThings,
        Step.MergeComb,
        Step.ThirdDelivery,
        Step.GoHome,
        Step.WelcomeHome,
        Step.MakeoverButton,
        Step.FirstMakeover,
        Step.BackToBoard,
        Step.FirstJelly,
        Step.SecondMakeover,
        Step.PlayLevelTwo,
        Step.TakeFirstBox,
        Step.OpenFirstBox,
        Step.MergeTotes,
        Step.SecondSpawner,
        Step.GoalChain,
        Step.ShopButton,
        Step.FreeSupply,
    ];

    /// <summary>
    /// Both profiles run with and without crashes, and the expectations are the same for all but
    /// the three steps that group-a alone teaches.
    /// </summary>
    [Theory]
    [SlowTest]
    [InlineData("default", false)]
    [InlineData("group-a", false)]
    [InlineData("default", true)]
    [InlineData("group-a", true)]
    public void TutorialLeadsFromTheFirstMergeToLevelThreeEvenIfTheGameCrashesInEveryStep(string profile, bool crashes)
    {
        using var game = new TutorialTestGame(profile);
        // Crashes are switched on before the start, so that the very first step is covered too.
        if (crashes)
            game.CrashInEveryStep();
        game.Start();
        var gemsBefore = game.User.Gem;

        // All three conditions must hold together. Reaching level 3 is not enough: play goes on
        // until the board is on the screen and takes input again.
        game.AutoPlayer.PlayUntil(() => game.User.Level == 3 && game.ScreenName == "board" && game.AcceptsInput);
        Assert.True(game.AreStepsCompleted(Step.FreeSupply));

        // Distinct keeps the first appearance of a step, so one that is shown again after a crash
        // counts once and keeps its place in the order.
        Assert.Equal(StepsToLevelThree, game.SeenSteps.Distinct().Where(StepsToLevelThree.Contains));
        // Only group-a teaches these steps. The default profile marks them as completed.
        Assert.Equal(profile == "default", game.AreStepsCompleted(Step.TwoGoals, Step.AskSewingMachineLast, Step.FeedSewingMachineLast));
        // The tutorial about the avatar opens on the way to level three too.
        Assert.Contains(Step.Avatar, game.SeenSteps);
        // A step whose items are gone is skipped with a message. No message means that the way was
        // played to its end and not shortened like that.
        Assert.Empty(game.SkippedStepMessages);
        Assert.True(game.User.Gem >= gemsBefore);
    }

    [Fact]
    public void WayBackToTheBoardIsShownSomeSecondsAfterAMakeover()
    {
        const int CoinsForOneMakeover = 15;
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 2);
        game.User.Coin = CoinsForOneMakeover;
        game.Tap("HomeButton");
        game.RunFor(3);
        // The step is reopened after three seconds at home, so that coming home cannot be what
        // starts it. What follows is then due to the makeover.
        game.Player.ResetTutorialStep(Step.PlayLevelTwo);
        game.Tap("TaskButton");
        game.RunFor(1);

        game.Tap("PayButton");
        game.RunUntil(() => game.PopupName == "none");
        // The delay is measured from the moment when input is accepted again: no step after 1
        // second, PlayLevelTwo after 1 + 1.5 = 2.5 seconds.
        game.RunUntil(() => game.AcceptsInput);
        // The player can still look at the makeover.
        game.RunFor(1);
        Assert.Equal(Step.None, game.ActiveStepId);

        game.RunFor(1.5f);
        Assert.Equal(Step.PlayLevelTwo, game.ActiveStepId);

        game.Tap("PlayButton");
        game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
        Assert.True(game.Player.IsTutorialStepCompleted(Step.PlayLevelTwo));
    }

    [Fact]
    public void StepsRemovedFromTheGameAreMarkedAsCompletedIfTheyFollowTheLastCompletedStep()
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 3);
        // Range takes a count, so starting at 1 it ends with Step.Avatar itself. The test needs
        // that number to be below 22, or else the removed steps would be completed before the game
        // has done anything.
        game.Player.CompletedTutorialSteps = [.. Enumerable.Range(1, (int)Step.Avatar)];

        MarkRemovedStepsAsCompleted();

        Assert.True(game.Player.IsTutorialStepCompleted(FirstStepOfRemovedTutorialPart));
        Assert.True(game.Player.IsTutorialStepCompleted(LastStepOfRemovedTutorialPart));
        // This step still exists.
        Assert.False(game.Player.IsTutorialStepCompleted(Step.TwoGoals));
    }

    [Fact]
    public void StepsRemovedFromTheGameStayUncompletedIfTheyPrecedeTheLastCompletedStep()
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 3);
        const int LastCompletedStep = 37;
        // These two directly follow step 37, so they are the counterpart to steps 22 to 26, which
        // lie before it.
        int[] removedStepsAfterLastCompletedOne = [38, 39];
        // The second argument is a count, hence the + 1: 26 - 22 + 1 = 5 numbers, 22 to 26.
        var removedStepsBeforeLastCompletedOne = Enumerable.Range(
            FirstStepOfRemovedTutorialPart,
            LastStepOfRemovedTutorialPart - FirstStepOfRemovedTutorialPart + 1
        );
        // Leaves 1 to 21 and 27 to 37 completed. The gap lies before the last completed step, and
        // the game must not fill it.
        game.Player.CompletedTutorialSteps = [.. Enumerable.Range(1, LastCompletedStep).Except(removedStepsBeforeLastCompletedOne)];

        MarkRemovedStepsAsCompleted();

        Assert.All(removedStepsBeforeLastCompletedOne, step => Assert.False(game.Player.IsTutorialStepCompleted(step)));
        Assert.All(removedStepsAfterLastCompletedOne, step => Assert.True(game.Player.IsTutorialStepCompleted(step)));
        // This step still exists.
        Assert.False(game.Player.IsTutorialStepCompleted(Step.EmptySpawner));
    }

    /// <summary>The game marks removed steps as completed when it finds no next step of the intro.</summary>
    private static void MarkRemovedStepsAsCompleted() => Assert.Null(TutorialController.Instance.Selector.IntroSteps.SkipToNextStep());

    [Fact]
    public void SecondMakeoverIsShownAtHomeAsSoonAsThePlayerCanPayForIt()
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 2, Step.SecondMakeover);
        const int MoreCoinsThanMakeoverCosts = 100;
        game.User.Coin = MoreCoinsThanMakeoverCosts;
        game.Tap("HomeButton");
        // The wait is the check itself: the test is over once the step has become active at home,
        // without a tap on anything but HomeButton.
        game.RunUntil(() => game.ActiveStepId == Step.SecondMakeover);
    }

    [Fact]
    public void FirstStepAllowsNothingExceptTheMergeThatTheHandShows()
    {
        using var game = new TutorialTestGame();
        game.Start().RunFor(1.5f);
        // Taken after the first 1.5 seconds and compared as a whole at the end, so any merge,
        // spawned item or change of screen that the description covers would show up.
        var stateBefore = game.DescribeGameState();

        TryOtherMerges();
        TryToUseSpawner();
        TryToLeaveBoard();
        // Four seconds give a delayed reaction to one of the attempts time to happen before the
        // states are compared.
        game.RunFor(4);

        Assert.Equal(stateBefore, game.DescribeGameState());
        // The hand still shows how to drag this item to its neighbor.
        var itemToMerge = game.FindItem(1, 5)!;
        Assert.Same(itemToMerge.Node, game.Overlay.HandOrArrowTarget);

        // The items in these cells are equal.
        void TryOtherMerges()
        {
            game.Drag("3,4", "4,4");
            game.Drag("1,5", "3,5");
            game.RunFor(0.5f);
        }

        void TryToUseSpawner()
        {
            game.Tap("3,3");
            game.Tap("3,3");
        }

        void TryToLeaveBoard()
        {
            game.Tap("HomeButton");
            game.PressKey(Key.Escape);
        }
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void RandomInputAndCrashesNeverBlockTheFirstTutorial(int seed)
    {
        using var game = new TutorialTestGame();
        // The fixed seed repeats the same choices, so a failing run can be played again.
        var random = new Random(seed);
        game.Start();

        // Ends when GoHome is completed or after 600 moves. The assertion behind the loop tells
        // the two apart and prints the state of a game that got stuck.
        for (var move = 0; move < 600 && !game.Player.IsTutorialStepCompleted(Step.GoHome); move++)
        {
            // Of 30 equally likely numbers, 0 to 9 tap, 10 to 19 drag, 20 to 28 follow the hint
            // and 29 crashes. Hints carry the tutorial forward, and a full run of 600 moves has
            // about 20 crashes.
            var action = random.Next(30);
            if (action < 10)
                game.Tap(PickPosition());
            else if (action < 20)
                game.Drag(PickPosition(), PickPosition(), 0.05f);
            else if (action < 29)
                game.AutoPlayer.TryFollowHint();
            else
                game.SimulateCrashAfterSaving();
            // Between 1 and 19 frames, as the upper bound is exclusive. The next input can
            // therefore arrive while the last one is still being carried out.
            game.RunFrames(random.Next(1, 20));
        }

        Assert.True(game.Player.IsTutorialStepCompleted(Step.GoHome), game.DescribeGameState());
        const int LastTaskOfFirstTutorial = 3;
        Assert.True(game.Player.BoardTask.IsTaskCompleted(LastTaskOfFirstTutorial));
        Assert.Empty(game.SkippedStepMessages);

        // Two picks out of three hit a cell with a first coordinate of 1 to 5 and a second of 3 to
        // 5. The third lands anywhere on the screen, buttons included.
        Vector2 PickPosition() =>
            random.Next(3) > 0
                ? game.GetCellScreenPosition(random.Next(1, 6), random.Next(3, 6))
                : Screen.Size * new Vector2(random.NextSingle(), random.NextSingle());
    }

    [Fact]
    public void TutorialStepWhoseItemsAreGoneIsSkipped()
    {
        using var game = new TutorialTestGame();
        game.Start();
        game.PlayUntilStep(Step.FirstCustomer);

        // ToList copies the matches first, so that the loop does not walk through the board's
        // items while it removes them.
        foreach (var item in game.Board.Items.Where(item => item.Entity.SetID == MakeupSetId).ToList())
            game.Board.Placer.RemoveItem(item);
        game.RunFor(3);

        // One message covers the whole jump from FirstCustomer to GoHome; the steps in between do
        // not add their own.
        Assert.Single(game.SkippedStepMessages);
        Assert.Equal(Step.GoHome, game.ActiveStepId);
    }

    [Fact]
    public void PlayerWhoStartedWithoutTutorialsIsNotTaughtTheFirstSteps()
    {
        const int LastOfFirstSteps = (int)Step.BackToBoard;
        using var game = new TutorialTestGame();
        // The switch is static, and the order matters: off before Start, so that the player begins
        // without tutorials, and on again before the restart, which then has to cope with a level
        // 4 player who was taught nothing.
        HeadlessGame.SetTutorialsEnabled(false);
        game.Start().User.Level = 4;
        HeadlessGame.SetTutorialsEnabled(true);

        game.RestartOnBoard();
        game.RunFor(2);

        // A later step may well be active here. Just the numbers 1 to BackToBoard are ruled out.
        Assert.DoesNotContain(game.ActiveStepNumber, Enumerable.Range(1, LastOfFirstSteps));
        Assert.True(game.Player.IsTutorialStepCompleted(Step.BackToBoard));
    }

    /// <summary>The introduction normally opens right after the level-up.</summary>
    [Fact]
    public void IfTheGameIsClosedBeforeTheIntroductionOfTheDiscoveryBoxesTheShopTutorialStillFollowsIt()
    {
        using var game = new HeadlessGame(isDeveloper: true, hasTutorials: true);
        game.StartAtLevel(3, uncompletedTutorialSteps: [(int)Step.ShopButton, (int)Step.FreeSupply]);
        // While FirstShow is false the introduction is still to come. It is saved before the
        // restart, after which the popup opens without a tap, and closing it leads on to the shop
        // step.
        game.User.NewItemBoxEntity.FirstShow = false;
        game.User.SavePlayerData();
        game.Restart();
        game.RunFor(3);
        Assert.Equal(nameof(DiscoveryBoxPopup), game.PopupName);
        game.CloseTopPopup();
        game.RunFor(3);
        Assert.Equal(Step.ShopButton, Tutorials.ActiveStepId);
    }

    [Fact]
    public void HandShowsIdleBeginnersTheSpawnerAndThenTheDoneButton()
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 1);
        // The tutorial itself explains the first three tasks.
        game.Board.SavedBoard.Tasks.CompletedMaxTaskNoInRow = 3;
        // The restart has to fill the row anew, as the first card is read further down.
        game.Board.SavedBoard.Tasks.ActiveTasks.Clear();
        game.RestartOnBoard();

        game.RunFor(2.5f);
        var spawner = game.FindItem(3, 3)!;
        Assert.Same(spawner.Node, game.Overlay.HandOrArrowTarget);

        var card = CurrentGame.TaskStrip!.Row.TaskCards[0];
        var goal = card.CustomerTask.SplitIntoSingleItemGoals()[0];
        // Builds an item code from set and level: a goal for set 12, level 3 gives "12_3". A
        // single item is supplied, so the first card has to be content with one.
        game.PutItem($"{goal.ItemSet}_{goal.ItemLevel}", 3, 5);
        // Any tap takes the hand away at once. It comes back within another 2.5 idle seconds, now
        // at the finished task and no longer at the spawner.
        game.Tap("1,5");
        Assert.Null(game.Overlay.HandOrArrowTarget);
        game.RunFor(2.5f);
        Assert.Same(card.DoneButton.Node, game.Overlay.HandOrArrowTarget);
    }
}
