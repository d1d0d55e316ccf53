/*
 * Checks what makes tutorials open, wait, return after being closed, or complete without being
 * shown. A table gives each tutorial its player level, its expected steps and the action that
 * triggers it. Helpers start a game in which these steps are still uncompleted, and the tests then
 * trigger the tutorial, follow or close it and compare the player's data, the board and the open
 * popup. Triggering does not wait for a step, so the tests let game time run before they read the
 * active one. Several tests measure these waits and therefore depend on the length of the
 * tutorials' pauses.
 */
using Tests.DiariesTests;
using static Tests.ItemCodes;
using Step = RibbonRoom.TutorialStepId;

namespace Tests.TutorialTests;

public sealed class TutorialTriggerTests
{
    /// <param name="Steps">The steps of the tutorial, in the order in which they open.</param>
    /// <param name="TriggerTutorial">Does what makes the tutorial open.</param>
    /// <param name="OtherUncompletedSteps">Other steps that the player has not completed yet.</param>
    private sealed record TestedTutorial(
        int PlayerLevel,
        Step[] Steps,
        Action<TutorialTestGame> TriggerTutorial,
        string ConfigProfile = "default",
        Step[]? OtherUncompletedSteps = null
    );

    /// <summary>The snapshots use these names too.</summary>
    private static readonly Dictionary<string, TestedTutorial> TutorialsByName = new()
    {
        ["two goals"] = new(
            4,
            [Step.TwoGoals],
            game =>
            {
                // The goals are replaced directly in the player's data, so the board has to be
                // opened anew to show them.
                game.Player.BoardTask.ActiveTasks[0].Goals = [new(MakeupSetId, 5, 1), new(HairSetId, 4, 1)];
                game.RestartOnBoard();
            },
            "group-a"
        ),
        ["refill"] = new(2, [Step.FreeRefill], game =>
        {
            // Without energy the spawner can't give an item, and the tap leads to the refill
            // instead.
            game.User.Energy = 0;
            game.TapFirstSpawnerTwice();
            game.RunUntil(() => game.ActiveStepId != Step.None);
        }),
        ["collectable"] = new(2, [Step.Collectable], game =>
        {
            game.AddWonItem(EnergySetId);
            game.RunFor(0.5f);
            game.Tap("RewardsAreaController/Button");
        }),
        ["empty spawner"] = new(2, [Step.EmptySpawner], game => game.EmptyFirstSpawner()),
        ["bag"] = new(6, [Step.StoreItem, Step.OpenBag], game => game.FillBoardBySpawning()),
        ["remove and undo"] = new(6, [Step.RemoveItem, Step.UndoRemoval], game => game.FillBoardBySpawning()),
        ["bubble"] = new(5, [Step.Bubble, Step.PopBubble], game => game.PutItem($"{MakeupLevel4} bubbled", 3, 5)),
        ["scissors"] = new(9, [Step.Scissors, Step.UseScissors], game => MergeTwoItems(game, SportsGearLevel2)),
        ["wand"] = new(9, [Step.Wand, Step.UseWand], game => game.TapFirstSpawnerTwice()),
        ["charger"] = new(12, [Step.Charger, Step.UseCharger], game => game.EmptyFirstSpawner()),
        ["dart"] = new(12, [Step.Dart, Step.UseDart], game => game.PutItem($"{MakeupLevel4} bubbled", 3, 5)),
        ["bathroom box"] = new(
            4,
            [Step.BathroomBox],
            game => game.AddWonItem(ItemSetIDs.BathroomDiscoveryBox),
            OtherUncompletedSteps: [Step.BathroomBoxHint]
        ),
        ["garden box"] = new(
            5,
            [Step.GardenBox],
            game => game.AddWonItem(ItemSetIDs.GardenDiscoveryBox),
            OtherUncompletedSteps: [Step.GardenBoxHint]
        ),
        ["buried box"] = new(
            5,
            [Step.GardenBox],
            game =>
            {
                // The last won item lies on top of the box.
                game.User.AddWonItem(ItemSetIDs.GardenDiscoveryBox, 1, "test");
                // Only this second win raises the event about the reward animation, so both items
                // are already there when the game reacts.
                game.AddWonItem(MakeupSetId);
            },
            OtherUncompletedSteps: [Step.GardenBoxHint]
        ),
        ["coffee box"] = new(
            6,
            [Step.CoffeeBox],
            game => game.AddWonItem(ItemSetIDs.CoffeeDiscoveryBox),
            OtherUncompletedSteps: [Step.CoffeeBoxHint]
        ),
        ["sewing box"] = new(
            8,
            [Step.SewingBox],
            game => game.AddWonItem(ItemSetIDs.SewingDiscoveryBox),
            OtherUncompletedSteps: [Step.SewingBoxHint]
        ),
        ["snack box"] = new(
            8,
            [Step.SnackBox],
            game => game.AddWonItem(ItemSetIDs.SnackDiscoveryBox),
            OtherUncompletedSteps: [Step.SnackBoxHint]
        ),
        ["later box"] = new(10, [Step.LaterBox], game => game.AddWonItem(ItemSetIDs.CameraDiscoveryBox)),
        ["chest"] = new(4, [Step.TakeChest, Step.SelectChest, Step.UnlockChest, Step.SkipChest], game =>
        {
            game.AddWonItem(ItemSetIDs.WelcomeChest);
            game.RestartOnBoard();
        }),
        ["sewing"] = new(
            7,
            [
                Step.SewingThread,
                Step.AskSewingMachine,
                Step.FeedSewingMachine,
                Step.AskSewingMachineAgain,
                Step.SewingBead,
                Step.FeedSewingMachineAgain,
                Step.UseSewingMachine,
            ],
            game =>
            {
                game.PutItem(SewingMachineLevel1, 2, 5);
                game.PutItem(SewingBoxLevel4, 4, 5);
            }
        ),
        ["sewing anew"] = new(7, [Step.SewingMachineStartsOver], game => game.PutItem(SewingMachineLevel1, 2, 2)),
        ["long sewing"] = new(
            7,
            [Step.AskSewingMachineLast, Step.SewingLastPiece, Step.FeedSewingMachineLast, Step.UseSewingMachine],
            game =>
            {
                // Starts the machine at task index 3, so that the tutorial is about the last piece
                // and not the first one. The index is changed after the machine was placed, which
                // is why the restart follows.
                game.PutItem(SewingMachineLevel3, 2, 5).Entity.CurrentTaskIndex = 3;
                game.PutItem(SewingBoxLevel4, 4, 5);
                game.PutItem(KnitwearLevel2, 2, 4);
                game.RestartOnBoard();
            },
            "group-a"
        ),
        ["vending"] = new(8, [Step.GetToken, Step.SelectToken, Step.InsertToken, Step.UseVendingMachine, Step.VendingMachineCharge], game =>
        {
            game.PutItem(VendingMachineLevel1, 2, 5);
            game.PutItem(TokenPouchLevel1, 4, 5);
            game.RestartOnBoard();
        }),
        ["charge"] = new(8, [Step.VendingMachineCharge], game =>
        {
            game.PutItem(VendingMachineLevel1, 2, 5);
            game.RestartOnBoard();
        }),
        ["tokens"] = new(8, [Step.MergeTokens, Step.TopUpVendingMachine], game =>
        {
            game.PutItem(VendingMachineLevel1, 2, 5);
            game.PutItem(TokenLevel1, 3, 5);
            game.PutItem(TokenLevel1, 4, 4);
        }),
        ["charge bar"] = new(8, [Step.VendingMachineBar], game =>
        {
            game.PutItem(VendingMachineLevel2, 2, 7);
            game.RestartOnBoard();
        }),
        // A new box would need its own tutorial first.
        ["shelf"] = new(15, [Step.OpenBagForArchive, Step.ArchiveTab, Step.ArchiveInfo], game =>
        {
            game.User.ActiveRewards.Clear();
            game.Board.SavePlayerData();
        }),
        ["avatar"] = new(2, [Step.AvatarAgain], _ => { }),
        // The previous step, which points at the shop's button, is already completed.
        ["free supply"] = new(3, [Step.FreeSupply], game =>
        {
            game.Tap("HomeButton");
            game.RunUntil(() => game.ScreenName == "home" && game.AcceptsInput);
            game.Tap("ShopButton");
            game.RunUntil(() => game.ActiveStepId != Step.None);
        }),
        ["second spawner"] = new(2, [Step.SecondSpawner, Step.GoalChain], game => MergeTwoItems(game, SportsBagLevel3)),
        ["second spawner out of jelly"] = new(2, [Step.SecondSpawner, Step.GoalChain], game =>
        {
            // Pays for removing the jelly below. The test reads the gem count only after the
            // trigger, so this expense doesn't count as a cost of the tutorial.
            game.User.Gem = 50;
            game.TapItem(game.PutItem($"{SportsBagLevel4} jelly", 2, 5));
            game.RunFor(0.5f);
            game.Tap("RemoveJellyWithGemsButton");
        }),
        ["totes"] = new(2, [Step.MergeTotes, Step.SecondSpawner, Step.GoalChain], game =>
        {
            var box = game.PutItem(SportsDiscoveryBox, 2, 5);
            // Stops tapping as soon as a step opens, so that no further tap disturbs the tutorial.
            // If four taps open nothing, the loop just ends and the comparison of the seen steps
            // fails later.
            for (var tap = 0; tap < 4 && game.ActiveStepId == Step.None; tap++)
            {
                game.TapItem(box);
                game.RunFor(0.5f);
            }
        }),
        ["jelly"] = new(2, [Step.FirstJelly], game =>
        {
            game.PutItem($"{MakeupLevel1} jelly", 2, 5);
            // It may take several items from the spawner until the step opens. The limit of 20
            // taps, half a second apart, keeps a broken trigger from looping forever.
            for (var tap = 0; tap < 20 && game.ActiveStepId == Step.None; tap++)
            {
                game.TapItem(game.FirstSpawner);
                game.RunFor(0.5f);
            }
        }),
    };

    /// <summary>
    /// Built from the keys of the table, so a new entry there is tested without further changes. It
    /// then also needs a snapshot under its name.
    /// </summary>
    public static TheoryData<string> TutorialNames => [.. TutorialsByName.Keys];

    [TheoryWithGameFonts]
    [MemberData(nameof(TutorialNames))]
    public void TutorialOpensWhenTriggeredAndIsCompletedByFollowingIt(string name)
    {
        var tutorial = TutorialsByName[name];
        using var game = StartGameBeforeTutorial(tutorial);
        game.RunFor(3);
        var snapshot = new SnapshotRecorder(game, hasItems: true);
        // Drops what was recorded during the start, so that the snapshot begins with the trigger.
        snapshot.DiscardEntries();
        tutorial.TriggerTutorial(game);
        // Gems and boosters are counted after the trigger, because a trigger may set or spend them
        // itself.
        var gemsBefore = game.User.Gem;
        var boostersBefore = game.User.Boosters.Select(booster => booster.BoosterCount).ToList();
        var reports = new RecordedBusEvents<AnalyticsEvents.TutorialStartedOrFinished>();
        // Added to the check from the game's constructor, which runs first. So the step is checked
        // as it opened, before the drags below can move anything.
        game.AutoPlayer.StepOpened += step =>
        {
            snapshot.AddEntry($"{(Step)step}");
            // A player who tries to drag the target away must still be able to follow the tutorial.
            TryToDragTutorialTargetAway(game);
        };

        game.AutoPlayer.FollowTutorial();

        snapshot.AddEntry("learned");
        snapshot.CompareWithRecordedSnapshot($"lesson {name}");
        // Compares the whole list, so a missing step, an additional one or a different order
        // fails.
        Assert.Equal(tutorial.Steps, game.SeenSteps);
        AssertTutorialIsCompleted(game, tutorial);
        AssertCompletedStepsWereReported();
        AssertTutorialCostNeitherGemsNorBoosters();

        void AssertCompletedStepsWereReported()
        {
            // Two of these steps only lead to the archive, and one comes again with each box.
            Step[] unreportedSteps = [Step.OpenBagForArchive, Step.ArchiveTab, Step.LaterBox];
            // Except keeps the order of the remaining steps. For "shelf", only the report of
            // ArchiveInfo is expected, because the two steps before it are left out.
            Assert.Equal(
                tutorial.Steps.Except(unreportedSteps).Select(step => $"tutorial_{(int)step}"),
                reports.Where(e => !e.IsTutorialActive).Select(e => e.Reason)
            );
        }

        void AssertTutorialCostNeitherGemsNorBoosters()
        {
            Assert.Equal(gemsBefore, game.User.Gem);
            // A booster count may rise but not fall: from 2 to 3 passes, from 2 to 1 fails. Gems,
            // in contrast, must stay exactly equal.
            Assert.All(game.User.Boosters.Zip(boostersBefore), pair => Assert.True(pair.First.BoosterCount >= pair.Second));
        }
    }

    [TheoryWithGameFonts]
    [InlineData("bag")]
    [InlineData("scissors")]
    [InlineData("chest")]
    [InlineData("sewing")]
    [InlineData("vending")]
    [InlineData("shelf")]
    public void TutorialCanBeCompletedAfterACrashAndAnEscapeInEveryStep(string name)
    {
        using var game = StartGameAndTriggerTutorial(TutorialsByName[name]);
        game.CrashInEveryStep();
        // Takes the crashing handler before it is replaced below. The new handler calls this copy;
        // if it read StepOpened at that time, it would call itself without end.
        var (crashOnce, snapshot) = (game.AutoPlayer.StepOpened!, new SnapshotRecorder(game, hasItems: true));
        snapshot.DiscardEntries();
        HashSet<int> closedSteps = [];
        game.AutoPlayer.StepOpened = step =>
        {
            // When a step opens for the first time, the game crashes and restarts here, and the
            // step is then closed with Escape if it is open again. At its next opening, both sets
            // already contain it, so the handler does nothing and the auto player can complete the
            // step.
            crashOnce(step);
            game.RunFor(1.5f);
            // After the crash, another step may be open.
            var isStepStillOpen = game.ActiveStepNumber == step;
            // If another step is open after the crash, this one is not added to the set, so it can
            // still be closed when it opens later.
            if (!isStepStillOpen || !closedSteps.Add(step))
                return;
            game.PressKey(Key.Escape);
            // Removes the saved closing. Otherwise, the topic would not open again after its second one.
            game.Player.TutorialTopicClosings.Clear();
            snapshot.AddEntry($"{(Step)step} left");
            // A closed topic does not return within the same run of the game, so only a restart
            // lets the auto player go on.
            game.RestartOnBoard();
        };

        game.AutoPlayer.FollowTutorial();

        snapshot.CompareWithRecordedSnapshot($"lesson {name} left");
        AssertTutorialIsCompleted(game, TutorialsByName[name]);
    }

    /// <summary>The player merges and taps without a break. The tutorial then opens between two moves.</summary>
    [Theory]
    [InlineData("bubble")]
    [InlineData("scissors")]
    [InlineData("wand")]
    [InlineData("charger")]
    [InlineData("dart")]
    public void TutorialOfABoosterOrBubbleIgnoresNoMoveWhileItWaitsForABreak(string name)
    {
        // Two such pauses make a round last at least 0.6 seconds, so the loop below runs about 25
        // rounds at most.
        const float SecondsBetweenMoves = 0.3f;
        using var game = StartGameAndTriggerTutorial(TutorialsByName[name]);
        var spawner = game.PutItem(SportsBagLevel4, 2, 5);
        // Created after the trigger, so the merge that triggers the scissors tutorial is not
        // counted and the first round expects zero.
        var merges = new RecordedBusEvents<BoardEvents.ItemsAboutToMerge>();
        var wasInputBlocked = false;
        // Looks at every frame, because a block of a single frame could swallow a move without a
        // later check noticing. Frames in which a step is open don't count.
        game.FrameCompleted += () => wasInputBlocked |= game.ActiveStepId == Step.None && (Pointer.IsBlocked || Tutorials.IsInputBlocked);
        var rounds = 0;
        var startTime = Time.GameSeconds;
        while (game.ActiveStepId == Step.None && Time.GameSeconds - startTime < 15)
        {
            // Each round makes exactly one merge. If the game had ignored a drag, the count would
            // stay behind, for example at 2 after three rounds.
            Assert.Equal(rounds, merges.Count);
            // The bubble would cover popups that the player opens meanwhile.
            Assert.All(game.Board.Items, item => Assert.NotEqual(SortingLayer.Default, item.Sorting.Current.Layer));
            game.PutItem(MakeupLevel1, 4, 5);
            game.PutItem(MakeupLevel1, 5, 5);
            game.Drag("4,5", "5,5");
            game.RunFor(SecondsBetweenMoves);
            // The first tap only selects the spawner.
            game.TapItem(spawner);
            game.TapItem(spawner);
            game.RunFor(SecondsBetweenMoves);
            rounds++;
        }
        Assert.Equal(TutorialsByName[name].Steps[0], game.ActiveStepId);
        // The lower limit shows that the tutorial waited for a break, and the upper one that it
        // did not wait forever although the player never paused. If the loop ran out of time, the
        // check of the step above has already failed.
        Assert.InRange(Time.GameSeconds - startTime, 9, 15);
        Assert.False(wasInputBlocked);
    }

    /// <summary>The board opens after a level-up, so a cloud disappears, and a hasty player already makes the next move.</summary>
    [Theory]
    [InlineData("bubble")]
    [InlineData("scissors")]
    public void TutorialOfABoosterOrBubbleOpensOnlyWhenThePlayerHasSeenTheBoardForAMoment(string name)
    {
        const int LevelThatOpensCloud = 6;
        var steps = TutorialsByName[name].Steps;
        // Starts one level lower, at level 5, so that setting the level to 6 on the home screen
        // counts as a level-up when the board opens.
        using var game = new TutorialTestGame().StartWithTutorials(LevelThatOpensCloud - 1, steps[0], steps[1..]);
        game.Tap("HomeButton");
        game.RunUntil(() => game.ScreenName == "home" && game.AcceptsInput);
        // The item is put there directly, since the scissors trigger would drag on a board that is
        // not on the screen. KnitwearLevel2 gives the scissors something to cut.
        game.PutItem(name == "bubble" ? $"{MakeupLevel4} bubbled" : KnitwearLevel2, 3, 5);
        game.User.Level = LevelThatOpensCloud;
        // Marks the coffee box as claimed, so that this box does not get in the way after the
        // level-up.
        game.User.NewItemBoxEntity.ClaimedNewItemBoxSetIds.Add(ItemSetIDs.CoffeeDiscoveryBox);
        game.Tap("PlayButton");
        game.RunUntil(() => game.ScreenName == "board");
        // The rewards of the level-up land while the screen changes.
        EventRaiser.RaiseRewardAnimationStartedOrEnded(isPlaying: false);
        game.RunUntil(() => game.AcceptsInput);
        // Checks before each of the 50 runs that no step is open and that input is free, so a
        // hasty move would still work. Half a second later, the step must be open.
        for (var frame = 0; frame < 50; frame++, game.RunFrames())
            Assert.Equal((Step.None, false), (game.ActiveStepId, Tutorials.IsInputBlocked));
        game.RunFor(0.5f);
        Assert.Equal(steps[0], game.ActiveStepId);
    }

    [Fact]
    public void TutorialOfABoosterDoesNotOpenInTheMomentInWhichThePlayerClosesAPopup()
    {
        // The wait for a break runs out while the info popup is open. The tutorial is then
        // overdue, and only the short delay after the closing holds it back.
        const float LongerThanTheWaitForABreak = 15;
        using var game = StartGameAndTriggerTutorial(TutorialsByName["scissors"]);
        game.RunFor(0.5f);
        game.Tap("InfoButton");
        game.RunFor(LongerThanTheWaitForABreak);
        game.PressKey(Key.Escape);
        // The tutorial must stay away for 0.9 seconds after the popup closes and be open after 1.1
        // seconds. A delay outside this narrow window fails one of the two checks.
        game.RunFor(0.9f);
        Assert.Equal(("none", Step.None), (game.PopupName, game.ActiveStepId));
        game.RunFor(0.2f);
        Assert.Equal(Step.Scissors, game.ActiveStepId);
    }

    /// <summary>The sale can't be undone any more when the tutorial opens. It waits for at most ten seconds.</summary>
    [Fact]
    public void TutorialOfABoosterLeavesThePlayerTimeToUndoASale()
    {
        using var game = StartGameAndTriggerTutorial(TutorialsByName["scissors"]);
        game.RunFor(0.5f);
        game.TapItem(game.PutItem(HairLevel2, 2, 5));
        game.RunFor(0.5f);
        game.Tap("SellButtonController");
        // About 8 seconds after the trigger, the sale must still be undoable and no step open.
        // Another 7 seconds later, at about 15, the limit of the wait has passed and the step must
        // be open.
        game.RunFor(7);
        Assert.Equal(Step.None, game.ActiveStepId);
        Assert.True(game.Board.LastSale.CanUndo);

        game.RunFor(7);
        Assert.Equal(Step.Scissors, game.ActiveStepId);
    }

    [Theory]
    [InlineData("bubble", Step.Bubble)]
    [InlineData("scissors", Step.Scissors)]
    [InlineData("scissors", Step.UseScissors)]
    [InlineData("wand", Step.Wand)]
    [InlineData("wand", Step.UseWand)]
    [InlineData("charger", Step.Charger)]
    [InlineData("charger", Step.UseCharger)]
    [InlineData("dart", Step.Dart)]
    [InlineData("dart", Step.UseDart)]
    public void ClosedTutorialOfABoosterOrBubbleReopensOnlyAfterTheNextStart(string name, Step closedStep)
    {
        var tutorial = TutorialsByName[name];
        using var game = StartGameAndTriggerTutorial(tutorial);
        // Follows the steps before the given one, so that a tutorial can also be closed in its
        // second step.
        game.PlayUntilStep(closedStep);
        game.PressKey(Key.Escape);
        game.RunFor(1);

        // Neither a visit to the home screen nor a served customer counts as a new start, so the
        // closed tutorial must not return after them.
        game.Tap("HomeButton");
        game.RunUntil(() => game.ScreenName == "home" && game.AcceptsInput);
        game.GoToBoard();
        game.ServeFirstCustomer();
        game.RunFor(5);
        tutorial.TriggerTutorial(game);
        // Twenty seconds is longer than the longest wait for a break that these tests allow, so a
        // tutorial that was merely waiting would have opened by now.
        for (var second = 0; second < 20; second++, game.RunFor(1))
            Assert.Equal(Step.None, game.ActiveStepId);

        game.RestartOnBoard();
        tutorial.TriggerTutorial(game);
        // The tutorial starts from its beginning even if a later step was closed: after closing
        // UseScissors, Scissors opens first.
        game.RunUntil(() => game.ActiveStepId == tutorial.Steps[0]);
    }

    [Theory]
    [InlineData("empty spawner")]
    [InlineData("bag")]
    [InlineData("remove and undo")]
    [InlineData("bubble")]
    [InlineData("scissors")]
    [InlineData("chest")]
    [InlineData("sewing anew")]
    [InlineData("avatar")]
    public void TutorialThatThePlayerClosesReturnsOnlyOnce(string name)
    {
        var tutorial = TutorialsByName[name];
        using var game = StartGameAndTriggerTutorial(tutorial);
        // The first round closes the tutorial as it first opens, and the second closes its one
        // return. Each round ends with a restart and a new trigger, so after the second one the
        // tutorial has every reason to open except that it was closed twice.
        for (var closingCount = 1; closingCount <= 2; closingCount++)
        {
            game.RunUntil(() => game.ActiveStepId == tutorial.Steps[0]);
            game.RunFor(1);
            game.PressKey(Key.Escape);
            game.RunFor(1);
            Assert.Equal(Step.None, game.ActiveStepId);
            game.RestartOnBoard();
            tutorial.TriggerTutorial(game);
        }
        for (var second = 0; second < 20; second++, game.RunFor(1))
            Assert.Equal(Step.None, game.ActiveStepId);
    }

    [Fact]
    public void OfferToExchangeOldItemsOpensAfterThePlayerHasClosedItsTutorial()
    {
        using var game = StartGameAndTriggerTutorial(TutorialsByName["shelf"]);
        // Fails unless there is exactly one offer, and returns it.
        var offer = Assert.Single(game.Player.Inventory.ArchiveTaskItems!);
        // The start at this level has marked the offer as seen.
        offer.Activated = false;
        game.RunUntil(() => game.ActiveStepId == Step.OpenBagForArchive);
        game.RunFor(1);
        // The offer is due too, but it has to wait while its tutorial is open. Closing the
        // tutorial must not lose the offer, so the popup follows without another trigger.
        Assert.Equal("none", game.PopupName);

        game.PressKey(Key.Escape);
        game.RunUntil(() => game.PopupName == nameof(ArchiveItemsPopup));
    }

    [Fact]
    public void ClosedTutorialOfABoosterReopensWhenThePlayerReturnsAfterHoursButNotAfterAChangeOfLanguage()
    {
        const double HoursUntilGameRestarts = 5;
        using var game = StartGameAndTriggerTutorial(TutorialsByName["scissors"]);
        game.PlayUntilStep(Step.Scissors);
        game.PressKey(Key.Escape);
        game.RunFor(1);

        // A change of the language restarts the game in the same session.
        game.GameRoot.GameRestart.RestartApp();
        game.RunUntil(() => game.ScreenName == "home" && game.AcceptsInput);
        game.GoToBoard();
        game.RunFor(5);
        Assert.Equal(Step.None, game.ActiveStepId);

        // Five hours are 18,000 seconds. Coming back after that long starts a new session, in
        // which the closed topic may open again.
        game.MinimizeWindowFor(HoursUntilGameRestarts * 3600);
        game.RunUntil(() => game.ActiveStepId == Step.Scissors);
    }

    [Theory]
    [InlineData("sewing")]
    [InlineData("vending")]
    public void MachineTutorialsNeedNoEnergy(string name)
    {
        var tutorial = TutorialsByName[name];
        using var game = new TutorialTestGame().StartWithTutorials(tutorial.PlayerLevel, tutorial.Steps[0], tutorial.Steps[1..]);
        // Has to happen between the start and the trigger, which is why this test does not use the
        // helper that does both. If a step needed energy, the auto player could not complete the
        // tutorial.
        game.User.Energy = 0;
        tutorial.TriggerTutorial(game);

        game.AutoPlayer.FollowTutorial();

        AssertTutorialIsCompleted(game, tutorial);
    }

    [Fact]
    public void FreeSupplyTutorialContinuesAfterTheItemInfoWasOpened()
    {
        using var game = StartGameAndTriggerTutorial(TutorialsByName["free supply"]);
        game.RunUntil(() => game.ActiveStepId == Step.FreeSupply);
        game.RunFor(1);
        game.Tap("SupplyCard/InfoButton");
        // The item info opens on top of the shop. Escape must close only the info, and the step
        // must then find its target in the shop again.
        game.RunFor(3);
        Assert.Equal(nameof(ItemTreePopup), game.PopupName);
        game.PressKey(Key.Escape);
        game.RunFor(3);
        Assert.Equal(nameof(ShopPopup), game.PopupName);
        Assert.Equal(Step.FreeSupply, game.ActiveStepId);
        Assert.NotNull(game.Overlay.HandOrArrowTarget);
    }

    [Fact]
    public void TheBoardStaysPausedIfATutorialEndsInAnOpenPopup()
    {
        using var game = StartGameAndTriggerTutorial(TutorialsByName["free supply"]);
        // Stops as soon as the step is completed, while the shop is still open. The end of a
        // tutorial normally lets the board continue, but here it must stay paused until the last
        // popup is gone.
        game.AutoPlayer.PlayUntil(() => game.AreStepsCompleted(Step.FreeSupply));
        Assert.True(PopupManager.IsPopupActive<ShopPopup>());
        Assert.Equal(BoardSceneController.State.GAMEPLAY_PAUSED, GameComponent.SceneState);

        while (PopupManager.IsAnyPopupActive())
        {
            // A popup can't be closed before it accepts input, for example while another one is
            // still disappearing.
            game.RunUntil(() => game.AcceptsInput);
            game.CloseTopPopup();
            game.RunFor(1);
        }
        Assert.Equal(BoardSceneController.State.GAMEPLAY_ACTIVE, GameComponent.SceneState);
    }

    [Fact]
    public void FeedingTheSewingMachineOnceWithoutHelpCompletesTheStepsUpToTheFirstFeeding()
    {
        Step[] sewingSteps =
        [
            Step.SewingThread,
            Step.AskSewingMachine,
            Step.FeedSewingMachine,
            Step.AskSewingMachineAgain,
            Step.SewingBead,
            Step.FeedSewingMachineAgain,
            Step.UseSewingMachine,
            Step.SewingMachineStartsOver,
        ];
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 7, sewingSteps[0], sewingSteps[1..]);
        var machine = game.PutItem(SewingMachineLevel1, 2, 5);
        // Asks the machine what it wants, so the test doesn't depend on which item the
        // configuration names. The code for it joins set and level with an underscore.
        var wantedItem = machine.ItemRuntimeData.ItemWantedByThisMachine!;
        game.PutItem($"{wantedItem.SetID}_{wantedItem.Level}", 4, 5);
        game.Drag("4,5", "2,5");
        game.RunFor(3);
        // The first feeding also completes the two steps that lead to it. The second round and
        // SewingMachineStartsOver stay uncompleted, because the player has not done them yet.
        Assert.Equal(
            [Step.SewingThread, Step.AskSewingMachine, Step.FeedSewingMachine],
            sewingSteps.Where(game.Player.IsTutorialStepCompleted)
        );
    }

    [Fact]
    public void InsertingATokenWithoutHelpSkipsToTheStepThatUsesTheVendingMachine()
    {
        using var game = new TutorialTestGame().StartWithTutorials(
            playerLevel: 8,
            Step.GetToken,
            Step.SelectToken,
            Step.InsertToken,
            Step.UseVendingMachine,
            Step.VendingMachineCharge
        );
        game.PutItem(VendingMachineLevel1, 2, 5);
        game.PutItem(TokenLevel1, 4, 5);
        game.Drag("4,5", "2,5");
        // The token is put on the board directly, so the steps for getting and selecting one are
        // passed over.
        game.RunUntil(() => game.ActiveStepId == Step.UseVendingMachine);
        Assert.True(game.Player.IsTutorialStepCompleted(Step.InsertToken));
    }

    /// <summary>
    /// Cells are written as column and row. The spawner's cell is the one FirstSpawner reads, and
    /// the second item's cell follows from the test below, which puts its items in row 5 from
    /// column 2 on.
    /// </summary>
    private const string EmptyCell = "2,2",
        CellOfSpawner = "3,3",
        CellOfSecondItem = "3,5";

    [Theory]
    // The player already has the sports bag to which totes would merge.
    [InlineData(Step.MergeTotes, CellOfSecondItem, SportsBagLevel4, SportsDiscoveryBox)]
    [InlineData(Step.Bubble, EmptyCell, $"{MakeupLevel4} bubbled")]
    // No item is in jelly.
    [InlineData(Step.FirstJelly, CellOfSpawner)]
    public void StepIsCompletedWithoutBeingShownIfThePlayerDoesNotNeedIt(Step step, string tappedCell, params string[] items)
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 2, step);
        foreach (var (column, item) in items.Index())
            game.PutItem(item, 2 + column, 5);

        // Tapping goes on for at most 20 times half a second, so 10 seconds, and ends once the
        // step is completed. A tap on the empty cell merely lets time pass.
        for (var tap = 0; tap < 20 && !game.Player.IsTutorialStepCompleted(step); tap++, game.RunFor(0.5f))
            game.Tap(tappedCell);
        // Gives a step that opens late by mistake the time to show itself.
        game.RunFor(3);

        Assert.Equal(Step.None, game.ActiveStepId);
        Assert.True(game.Player.IsTutorialStepCompleted(step));
        Assert.DoesNotContain(step, game.SeenSteps);
    }

    [Fact]
    public void OpenedTutorialStepsAreLoggedForTesters()
    {
        using var game = new TutorialTestGame(developer: true).StartWithTutorials(playerLevel: 12, Step.Dart, Step.UseDart);
        TutorialsByName["dart"].TriggerTutorial(game);
        game.AutoPlayer.FollowTutorial();

        Assert.Contains(game.LogMessages, message => message.EndsWith($"Tutorial Step is opened:Tutorial_{(int)Step.Dart}"));
    }

    [Fact]
    public void CheatOpensATutorialStepAtOnce()
    {
        // The game starts with a delay for new topics, so a step that opens within the next second
        // can only come from the cheat.
        using var game = StartGameWhereOnlyCheatOpensTutorials();
        // The charger's tutorial points at an empty spawner.
        game.PutItem($"{SportsBagLevel4} empty", 2, 5);
        OpenChargerTutorialWithCheat(game);
        Assert.Equal(Step.Charger, game.ActiveStepId);
    }

    [Fact]
    public void CheatLogsWhyATutorialStepCannotOpen()
    {
        using var game = StartGameWhereOnlyCheatOpensTutorials();
        // Without an empty spawner on the board, the charger has no target. The cheat must then
        // log the reason and leave the game without an open step.
        OpenChargerTutorialWithCheat(game);
        Assert.Equal(Step.None, game.ActiveStepId);
        Assert.Contains(game.LogMessages, message =>
            message.EndsWith($"Tutorial {(int)Step.Charger} does not open: it has nothing to point at")
        );
    }

    private static TutorialTestGame StartGameWhereOnlyCheatOpensTutorials()
    {
        // The wand's steps are uncompleted as well, so the cheat must open the requested tutorial
        // and not just the next one.
        var game = new TutorialTestGame(developer: true).StartWithTutorials(
            playerLevel: 12,
            Step.Wand,
            Step.UseWand,
            Step.Charger,
            Step.UseCharger
        );
        // No tutorial opens by itself, so only the cheat can open one.
        game.DelayNewTutorialTopics();
        return game;
    }

    private static void OpenChargerTutorialWithCheat(TutorialTestGame game)
    {
        game.CallCheat("TriggerTutorial", $"TutorialNoEnd={(int)Step.Charger}");
        game.RunFor(1);
    }

    [Theory]
    // The customer wants the merged item.
    [InlineData(3)]
    // The customer wants an item for which the player still needs the merged item.
    [InlineData(5)]
    public void ScissorsTutorialDoesNotUseAnItemThatACustomerNeeds(int wantedLevel)
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 9, Step.Scissors, Step.UseScissors);
        // Two hair items of level 2 merge into level 3. The customer wants either this item itself
        // or one of level 5, for which the player must merge it further.
        game.Player.BoardTask.ActiveTasks[0].Goals = [new(HairSetId, wantedLevel, 1)];

        MergeTwoItems(game, HairLevel2);
        game.RunFor(2);
        Assert.Equal(Step.None, game.ActiveStepId);

        // Merging sports gear, which this customer does not want, gives the scissors an item they
        // may cut. The hair item of level 3 must still be there afterwards.
        game.PutItem(SportsGearLevel2, 4, 5);
        game.PutItem(SportsGearLevel2, 5, 5);
        game.Drag("4,5", "5,5");
        game.AutoPlayer.FollowTutorial();
        Assert.Contains(game.Board.Items, item => item.Entity is { SetID: HairSetId, Level: 3 });
        Assert.Equal([Step.Scissors, Step.UseScissors], game.SeenSteps);
    }

    /// <summary>The customer only needs one of two items. Both have a tick.</summary>
    [Fact]
    public void ScissorsTutorialPrefersAnItemWithoutATick()
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 9, Step.Scissors, Step.UseScissors);
        // Every task first gets the same goal, and then the first task gets its own. In the
        // reverse order, the goal for sports gear would be overwritten.
        game.Player.BoardTask.ActiveTasks.ForEach(task => task.Goals = [new(MakeupSetId, 3, 1)]);
        game.Player.BoardTask.ActiveTasks[0].Goals = [new(SportsGearSetId, 3, 1)];
        game.PutItem(SportsGearLevel3, 4, 5);
        game.PutItem(HairLevel3, 5, 5);

        // Gives a second sports gear item of level 3 although the customer wants one. The scissors
        // could cut the spare one, but must choose the hair item, which has no tick.
        MergeTwoItems(game, SportsGearLevel2);
        game.AutoPlayer.FollowTutorial();

        Assert.Equal([Step.Scissors, Step.UseScissors], game.SeenSteps);
        Assert.DoesNotContain(game.Board.Items, item => item.Entity is { SetID: HairSetId, Level: 3 });
    }

    [Fact]
    public void RemovalTutorialPrefersAnItemThatThePlayerCannotMergeOrDeliver()
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 6, Step.RemoveItem);
        game.Player.BoardTask.ActiveTasks.ForEach(task => task.Goals = [new(MakeupSetId, 9, 1), new(HairSetId, 7, 1)]);
        // Two cells stay free: one for the sports gear thrown in below and one for the item from
        // the spawner, which fills the board and triggers the tutorial.
        game.FillBoardWith(MakeupLevel3, freeCellCount: 2);
        BoardCheats.ThrowItemToFreeCell(ItemEntityFactory.Create(new(SportsGearSetId, 3), ItemOriginHistoryEntity.CreateEmpty()));
        game.RunFor(1);
        // The bag gives an item of level 1 that leads to a task's item.
        game.TapFirstSpawnerTwice();

        game.AutoPlayer.FollowTutorial();

        Assert.Equal([Step.RemoveItem], game.SeenSteps);
        // The sports gear item is the only one of its kind that is neither wanted nor mergeable,
        // so it must be the removed one. Items in jelly are left out, since the board may hold
        // such an item from the start.
        Assert.DoesNotContain(game.Board.Items, item => item.Entity is { SetID: SportsGearSetId, Level: 3, IsJelly: false });
    }

    [Fact]
    public void RatingPopupDoesNotOpenIfATutorialIsAboutToOpen()
    {
        const int TasksBeforeRatingPopup = 60;
        using var game = new TutorialTestGame();
        HeadlessGame.EnableGameFeatures("Rating");
        game.StartWithTutorials(playerLevel: 9, Step.Scissors, Step.UseScissors);
        game.Player.BoardTask.TotalCompletedTaskCount = TasksBeforeRatingPopup;

        // The merged item makes the tutorial about scissors due.
        MergeTwoItems(game, SportsGearLevel2);
        // The tutorial is due but still waits for a break. The rating popup is requested in just
        // this gap, in which no open step could hold it back.
        Assert.Equal(Step.None, game.ActiveStepId);
        GameRatingHandler.Current!.OpenRatingPopupIfDue();
        game.RunFor(2);

        Assert.Equal(Step.Scissors, game.ActiveStepId);
        Assert.Equal("none", game.PopupName);
    }

    [Fact]
    public void MostUrgentTutorialOpensFirstAndTheNextOneAfterAServedCustomer()
    {
        using var game = new TutorialTestGame().StartWithTutorials(
            playerLevel: 8,
            Step.SewingMachineStartsOver,
            Step.VendingMachineCharge,
            Step.VendingMachineBar
        );
        // Both machines are on the board before the restart, so their tutorials are due at the
        // same time and only their urgency decides.
        game.PutItem(VendingMachineLevel2, 2, 7);
        game.PutItem(SewingMachineLevel1, 4, 5);

        // Tutorials about the sewing machine are more urgent than those about the vending machine.
        game.RestartOnBoard();
        game.AutoPlayer.FollowTutorial();
        Assert.Equal([Step.SewingMachineStartsOver], game.SeenSteps);

        game.ServeFirstCustomer();
        game.RunUntil(() => game.ActiveStepId != Step.None);
        game.AutoPlayer.FollowTutorial();
        // The seen steps add up over the whole game, so the list still begins with the sewing
        // machine. The charge and its bar belong together and follow without a second customer.
        Assert.Equal([Step.SewingMachineStartsOver, Step.VendingMachineCharge, Step.VendingMachineBar], game.SeenSteps);
    }

    /// <summary>
    /// Both orders are tested for each pair, because the arrival of either item must be able to
    /// open the tutorial. One item alone must not.
    /// </summary>
    [Theory]
    [InlineData(Step.SewingThread, SewingBoxLevel4, SewingMachineLevel1)]
    [InlineData(Step.SewingThread, SewingMachineLevel1, SewingBoxLevel4)]
    [InlineData(Step.GetToken, TokenPouchLevel1, VendingMachineLevel1)]
    [InlineData(Step.GetToken, VendingMachineLevel1, TokenPouchLevel1)]
    public void MachineTutorialOpensAsSoonAsTheMachineAndItsSpawnerAreOnTheBoard(Step step, string first, string last)
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 8, step);
        game.PutItem(first, 2, 5);
        game.RunFor(2);
        Assert.Equal(Step.None, game.ActiveStepId);
        game.PutItem(last, 4, 5);
        game.RunUntil(() => game.ActiveStepId == step);
    }

    [Fact]
    public void ArrowStepCanOpenAgainUntilTheHandStepForTheSameButtonIsDone()
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 5, Step.ButtonByArrow, Step.ButtonByHand);
        object button = BoardSceneController.Instance!.BoardScreenView.InventoryButton;
        // The arrow step runs twice and the hand step once. Before each round, the arrow step must
        // still be uncompleted, so doing its action is not enough. Only the hand step completes
        // it.
        foreach (var step in (Step[])[Step.ButtonByArrow, Step.ButtonByArrow, Step.ButtonByHand])
        {
            Assert.False(game.Player.IsTutorialStepCompleted(Step.ButtonByArrow));
            Tutorials.RequestStep(step, button);
            game.RunFor(1);
            Assert.Equal(step, game.ActiveStepId);
            Tutorials.NotifyOfStepActionDone(step);
            game.RunFor(1);
        }
        Assert.True(game.Player.IsTutorialStepCompleted(Step.ButtonByArrow));
    }

    private static void TryToDragTutorialTargetAway(TutorialTestGame game)
    {
        // Does nothing if the step points at something other than an item, such as a button, or if
        // the board has no free cell.
        if (
            game.Overlay.HandOrArrowTarget?.GetComponent<ItemController>() is not { } item
            || game.Board.Grid.GetFreePositions().LastOrDefault() is not { } free
        )
            return;
        foreach (var place in (string[])[$"{free.Coordinate.x},{free.Coordinate.y}", "InventoryButton"])
        {
            // The item's position is read anew for each drag, since the first one may have moved
            // it. The second drag tries to put it into the bag.
            game.Drag(Camera.WorldToScreen(item.Node.WorldPosition), game.GetScreenPosition(place));
            game.RunFor(1);
        }
    }

    /// <summary>
    /// Returns right after the trigger, usually before the step has opened. Callers must let the
    /// game run before they expect an active step.
    /// </summary>
    private static TutorialTestGame StartGameAndTriggerTutorial(TestedTutorial tutorial)
    {
        var game = StartGameBeforeTutorial(tutorial);
        tutorial.TriggerTutorial(game);
        return game;
    }

    private static TutorialTestGame StartGameBeforeTutorial(TestedTutorial tutorial)
    {
        var game = new TutorialTestGame(tutorial.ConfigProfile);
        // The journal must run before the game starts, so that the reports from the start on are
        // recorded.
        game.StartAnalyticsReportJournal();
        // A tutorial needs at least one step here, since the first is passed separately. For
        // "bathroom box", the hint step stays uncompleted as well, although the test doesn't
        // expect it to open.
        return game.StartWithTutorials(
            tutorial.PlayerLevel,
            tutorial.Steps[0],
            [.. tutorial.Steps[1..], .. tutorial.OtherUncompletedSteps ?? []]
        );
    }

    private static void AssertTutorialIsCompleted(TutorialTestGame game, TestedTutorial tutorial)
    {
        // This step comes again with each box.
        Assert.All(tutorial.Steps, step => Assert.Equal(step != Step.LaterBox, game.Player.IsTutorialStepCompleted(step)));
        // A skipped step could still count as completed, so the log is checked as well.
        Assert.Empty(game.SkippedStepMessages);
        Assert.Equal(BoardSceneController.State.GAMEPLAY_ACTIVE, GameComponent.SceneState);
        // A tutorial may switch off widgets and buttons while it is open. One that is still
        // disabled afterwards would leave the player stuck.
        Assert.DoesNotContain(Node.Root.GetComponentsInChildren<AutoClosingWidget>(), widget => !widget.Enabled);
        Assert.DoesNotContain(Node.Root.GetComponentsInChildren<Button>(activeOnly: true), button => !button.Enabled);
        Assert.All(game.Board.Items, item =>
        {
            // Items that a tutorial has locked or raised above the others must be back to normal,
            // so that the player can drag them again.
            Assert.Equal(AllowedItemInput.Drag, item.AllowedInput);
            Assert.Equal(SortingLayer.BoardItem, item.Sorting.Current.Layer);
        });
    }

    /// <summary>
    /// Needs the cells 2,5 and 3,5 to be free. The result lies at 3,5 and is one level higher: two
    /// items of level 2 give one of level 3.
    /// </summary>
    private static void MergeTwoItems(TutorialTestGame game, string itemCode)
    {
        game.PutItem(itemCode, 2, 5);
        game.PutItem(itemCode, 3, 5);
        game.Drag("2,5", "3,5");
    }
}
