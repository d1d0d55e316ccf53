/*
 * Runs a headless game with tutorials switched on and checks how each step looks when it opens.
 * The constructor hooks that check into the auto player, which reports opened steps through
 * StepOpened. A test usually calls StartWithTutorials first, which leaves just the steps under
 * test uncompleted and ends on the board. The other helpers then act as the player would, or
 * change the data directly, and game time must run before the game reacts.
 */
using Tests.TasksTests;

namespace Tests.TutorialTests;

public sealed class TutorialTestGame : HeadlessGame
{
    public TutorialTestGame(string profile = "default", bool developer = false)
        : base(isDeveloper: developer, hasTutorials: true)
    {
        AppSettings.SettingOverridesByName["ServiceProfile"] = profile;
        Device.Language = Environment.GetEnvironmentVariable("LESSON_LANGUAGE") ?? Device.Language;
        // Code that adds a handler with += keeps this check. Assigning StepOpened, as
        // CrashInEveryStep does, drops it.
        AutoPlayer = new(this) { StepOpened = AssertStepIsShownCorrectly };
    }

    public TutorialAutoPlayer AutoPlayer { get; }
    public TutorialOverlay Overlay => TutorialController.Instance.Overlay;
    public int ActiveStepNumber => (int)ActiveStepId;
    public TutorialStepId ActiveStepId => Tutorials.ActiveStepId;

    public IEnumerable<TutorialStepId> SeenSteps => AutoPlayer.SeenSteps;
    public PlayerSave Player => GameRoot.PlayerSave;
    public ItemController FirstSpawner => FindItem(3, 3)!;
    public IEnumerable<string> SkippedStepMessages =>
        LogMessages.Where(message => message.Contains("is skipped, because the item or button"));

    /// <inheritdoc cref="StartWithTutorials(int, int[])"/>
    public TutorialTestGame StartWithTutorials(int playerLevel, TutorialStepId firstStep, params TutorialStepId[] otherSteps) =>
        StartWithTutorials(playerLevel, [(int)firstStep, .. otherSteps.Select(step => (int)step)]);

    /// <summary>Completes all tutorial steps except the given ones.</summary>
    public TutorialTestGame StartWithTutorials(int playerLevel, params int[] stepsToLearn)
    {
        // With tutorials off, no step can open while the level is set up and the other steps are
        // not yet marked as completed.
        SetTutorialsEnabled(false);
        this.StartAtBeginningOfLevel(playerLevel);
        User.UnlockBoostersOfLevel(playerLevel);
        // The second argument is a count, so this covers steps 1 to 153. With steps 5 and 6 to
        // learn, the other 151 are completed. A step with a higher number would stay uncompleted.
        foreach (var step in Enumerable.Range(1, 153).Except(stepsToLearn))
            Player.CompleteTutorialStep(step);
        SkipIntroductionPopups();
        SetTutorialsEnabled(true);
        Restart();
        GoToBoard();
        return this;
    }

    public bool AreStepsCompleted(params TutorialStepId[] steps) => steps.All(Player.IsTutorialStepCompleted);

    public void PlayUntilStep(TutorialStepId step) => AutoPlayer.PlayUntilStep((int)step);

    /// <summary>From now on, the topic does not open again.</summary>
    public void SaveThatTopicWasClosedTwice(TutorialStepId mainStepOfTopic) =>
        Player.TutorialTopicClosings = [(int)mainStepOfTopic, (int)mainStepOfTopic];

    public void ServeFirstCustomer()
    {
        this.PutTaskItemsOnBoard(this.TaskCards[0]);
        RunFor(1);
        Tap("DoneButton");
    }

    public void GoToBoard()
    {
        AutoPlayer.PlayUntil(() => ScreenName == "board" && AcceptsInput);
        RunFor(0.1f);
    }

    public void RestartOnBoard()
    {
        // Without saving first, items that a test has just put on the board would be lost in the
        // restart.
        Board.SavePlayerData();
        Restart();
        GoToBoard();
    }

    public void SimulateCrashAfterSaving() => this.SaveThenCrashAndRestart();

    public void CrashInEveryStep()
    {
        // Add returns false when a step opens again after its crash. Without this set, the same
        // step would crash the game again and again.
        HashSet<int> crashed = [];
        AutoPlayer.StepOpened = step =>
        {
            if (!crashed.Add(step))
                return;
            // Must be read before the crash, because the restart can lead to another screen.
            var screen = ScreenName;
            SimulateCrashAfterSaving();
            if (screen == "board")
                GoToBoard();
        };
    }

    public void FillBoardWith(string itemCode, int freeCellCount = 0)
    {
        // With ten free cells and a count of one, nine are filled and the last in the grid's order
        // stays free.
        foreach (var cell in Board.Grid.GetFreeCells().SkipLast(freeCellCount))
            PutItem(itemCode, cell.BoardIndex.x, cell.BoardIndex.y);
    }

    /// <summary>The first spawner fills the last free cell.</summary>
    public void FillBoardBySpawning()
    {
        FillBoardWith(ItemCodes.MakeupLevel3, freeCellCount: 1);
        TapFirstSpawnerTwice();
    }

    public void EmptyFirstSpawner()
    {
        // One remaining item is enough for two taps: if the first only selects the spawner, the
        // second takes the item and empties it.
        FirstSpawner.Entity.CurrentCapacity = 1;
        TapFirstSpawnerTwice();
    }

    /// <summary>The first tap may only select the spawner.</summary>
    public void TapFirstSpawnerTwice()
    {
        TapItem(FirstSpawner);
        TapItem(FirstSpawner);
    }

    public void AddWonItem(int itemSetId)
    {
        User.AddWonItem(itemSetId, 1, "test");
        // Tells the game that no reward animation is running, since this win plays none.
        EventRaiser.RaiseRewardAnimationStartedOrEnded(isPlaying: false);
    }

    public void TapItem(ItemController item) => Tap(Camera.WorldToScreen(item.Node.WorldPosition));

    /// <summary>
    /// Checks that the text covers nothing the step is about, and that the hand or arrow touches its target. If the environment variable
    /// LESSON_SHOTS names a folder, a screenshot of each step is saved there.
    /// </summary>
    private void AssertStepIsShownCorrectly(int step)
    {
        if (Environment.GetEnvironmentVariable("LESSON_SHOTS") is { } folder)
            SaveScreenshot($"{folder}/s{step:000}.png", 0.33f);
        var (tutorial, textArea) = (TutorialController.Instance, Overlay.TextBox.Node.WorldRect);
        Assert.False(Tutorials.IsInputBlocked, $"Step {step} is open, but input is still blocked");
        if (tutorial.ActiveStep is { } open && open.CanBeShownNow())
            Assert.Equal(
                open.Config.HasTextToShow(tutorial.FeatureTutorialSequence.TextTableName) ? open.Config : null,
                Overlay.TextBox.Config
            );
        if (Overlay.HandOrArrowTarget is not { } target)
            return;
        // The hand counts as the pointer whenever it has a target, otherwise the arrow does.
        var pointer = Overlay.Hand.Target == null ? Overlay.Arrow.Node : Overlay.Hand.Node;
        if (Overlay.Hand.Destination != null && target.GetComponent<ItemController>() is { } draggedItem)
            Assert.Equal(draggedItem.Data.Image, Overlay.Hand.DraggedItemImage.Sprite);
        // The pointer must be at the height of its icon.
        if (Tutorials.ActiveStepId == TutorialStepId.FeatureIcon && ScreenName == "home")
            Assert.Equal(target.WorldRect.Center.Y, pointer.WorldPosition.Y, 0.01f);
        // A hand with a destination shows a drag and moves away from the target, so only a resting
        // pointer is checked, with a margin of 1.
        if (Overlay.Hand.Destination == null)
            Assert.True(target.WorldRect.Expand(1).Contains(pointer.WorldPosition), $"Step {step} points past its target");
        if (Overlay.TextBox.Config == null)
            return;
        Assert.False(textArea.Overlaps(target.WorldRect), $"The text of step {step} covers its target");
        Assert.DoesNotContain(Board.Items, item => tutorial.Highlights.Contains(item) && textArea.Overlaps(item.Node.WorldRect));
        Assert.False(Overlay.TextBox.HeroineText.IsTooLargeForNode, $"The text of step {step} is too long");
    }
}
