using Tests.TasksTests;

namespace Tests.TutorialTests;

/// <summary>A game that teaches, with a pupil at it.</summary>
public sealed class School : HeadlessGame
{
    public School(string profile = "default", bool developer = false)
        : base(isDeveloper: developer, hasTutorials: true)
    {
        Settings.Overrides["ServiceProfile"] = profile;
        Device.Language = Environment.GetEnvironmentVariable("LESSON_LANGUAGE") ?? Device.Language;
        Pupil = new(this) { StepOpened = Look };
    }

    public TutorialFollower Pupil { get; }
    public TutorialGuide Guide => TutorialController.Instance.Guide;
    public int Lesson => (int)TutorialController.Instance.ActiveTutorialStepId;
    public BoardEntity Player => Master.BoardEntity;
    public IEnumerable<string> GivenUp => LogMessages.Where(message => message.Contains("is skipped, because the item or button"));

    /// <summary>Starts on a nearly empty board of that level, with all lessons learned but these.</summary>
    public School Enrol(int level, params int[] toLearn)
    {
        SetTutorialsEnabled(false);
        this.StartAt(level);
        User.UnlockBoostersOfLevel(level);
        foreach (var step in Enumerable.Range(1, 153).Except(toLearn))
            Player.CompleteTutorialStep(step);
        SkipIntroductions();
        SetTutorialsEnabled(true);
        Restart();
        GoToBoard();
        return this;
    }

    public void GoToBoard()
    {
        Pupil.PlayUntil(() => ScreenName == "board" && AcceptsInput);
        RunFor(0.1f);
    }

    /// <summary>Leaves the board and comes back, which is the occasion for every lesson that is due.</summary>
    public void Revisit()
    {
        Board.Save();
        Restart();
        GoToBoard();
    }

    public void Crash() => this.CrashWhenSaved();

    /// <summary>Crashes once in every step that the pupil is shown.</summary>
    public void CrashInEveryStep()
    {
        HashSet<int> crashed = [];
        Pupil.StepOpened = step =>
        {
            if (!crashed.Add(step))
                return;
            var screen = ScreenName;
            Crash();
            if (screen == "board")
                GoToBoard();
        };
    }

    public void Fill(string kind, int leaveFree = 0)
    {
        foreach (var cell in Board.GetFreeCells().SkipLast(leaveFree))
            PutItem(kind, cell.BoardIndex.x, cell.BoardIndex.y);
    }

    public void Award(int setID)
    {
        User.AddWonItem(setID, 1, "test");
        EventBusRaiser.RaiseRewardAnimationToggled(isStarted: false);
    }

    public void TapOn(ItemController item) => Tap(Camera.WorldToScreen(item.Node.WorldPosition));

    /// <summary>
    /// What the step has to say is said, and covers nothing that the step is about; hand or arrow touch their target. LESSON_SHOTS names a
    /// folder for a picture of each step.
    /// </summary>
    private void Look(int step)
    {
        if (Environment.GetEnvironmentVariable("LESSON_SHOTS") is { } folder)
            SaveScreenshot($"{folder}/s{step:000}.png", 0.33f);
        var (lessons, words) = (TutorialController.Instance, Guide.TextBox.Node.WorldRect);
        Assert.False(lessons.IsInputBlocked, $"Step {step} is there, and her taps are still kept back");
        if (lessons.ActiveStep is { } open && open.CanBeShownNow())
            Assert.Equal(open.Config.HasTextToShow(lessons.TutorialSequence.TextTable) ? open.Config : null, Guide.TextBox.Config);
        if (Guide.Target is not { } target)
            return;
        var pointer = Guide.Hand.Target == null ? Guide.Arrow.Node : Guide.Hand.Node;
        if (Guide.Hand.Destination != null && target.GetComponent<ItemController>() is { } carried)
            Assert.Equal(carried.Data.Image, Guide.Hand.DraggedItemImage.Sprite);
        // The icons at home stand in columns, and the neighbours stay in view.
        if (lessons.ActiveTutorialStepId == TutorialStepId.FeatureIcon && ScreenName == "home")
            Assert.Equal(target.WorldRect.Center.Y, pointer.WorldPosition.Y, 0.01f);
        if (Guide.Hand.Destination == null)
            Assert.True(target.WorldRect.Expand(1).Contains(pointer.WorldPosition), $"Step {step} points past its target");
        if (Guide.TextBox.Config == null)
            return;
        Assert.False(words.Overlaps(target.WorldRect), $"The text of step {step} covers its target");
        Assert.DoesNotContain(Board.Items, item => lessons.IsItemAboveDimBackground(item) && words.Overlaps(item.Node.WorldRect));
        Assert.False(Guide.TextBox.HeroineText.IsTooLargeForNode, $"The text of step {step} is too long");
    }
}
