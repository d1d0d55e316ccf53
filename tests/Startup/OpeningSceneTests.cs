/*
 * Drives a headless game from GameBoot.StartGame and checks the opening cinematic, the splash
 * screen and the link to the terms. xUnit creates the class anew for each test case, so each one
 * has its own game, which it sets up before starting it and disposes at the end. The tests then
 * step simulated frames until a condition holds, mostly until the scene appears or the game
 * accepts input. Whether the scene is on screen is read from the node tree, and how often it has
 * played from the log.
 */
using Tests.DiariesTests;

namespace Tests.StartupTests;

public sealed class OpeningSceneTests : IDisposable
{
    private readonly HeadlessGame _game = new(hasTutorials: true);

    /// <summary>
    /// The tree is searched on each access, so the value is null before the scene appears and again
    /// once it is gone or inactive. Keep no result across a run of frames.
    /// </summary>
    private static CinematicView? OpeningScene => Node.Root.GetComponentsInChildren<CinematicView>(activeOnly: true).FirstOrDefault();

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// Counts log lines by their exact wording, so a change to that log message brings the count to
    /// zero. Plays of an earlier start within the same test are included.
    /// </summary>
    private int OpeningScenePlayCount =>
        _game.LogMessages.Count(line => line.Contains("CinematicView TryPlayCinematicVideo enableVideo: True"));

    [Fact]
    public void TheOpeningSceneDoesNotCountAsLoadingTime()
    {
        GameBoot.StartGame();
        _game.RunUntil(() => OpeningScene != null);
        // Taken in the first frame in which the scene is seen, so the difference below covers the
        // scene and whatever still follows it before input is accepted.
        var start = Time.RealSeconds;
        _game.RunUntil(() => _game.AcceptsInput);
        var secondsOfScene = Time.RealSeconds - start;
        const double MaxSecondsFromSceneToInput = 0.9;
        Assert.InRange(secondsOfScene, CinematicView.DurationSeconds, CinematicView.DurationSeconds + MaxSecondsFromSceneToInput);
        // The number is the second last word of the line: a line that ends in "after 1.5 seconds"
        // gives 1.5. The last matching line is used.
        var loggedLoadingSeconds = double.Parse(_game.LogMessages.Last(line => line.Contains("Ready to play after")).Split(' ')[^2]);
        // With the opening scene, it would be more than seven seconds.
        Assert.InRange(loggedLoadingSeconds, 0, 2);
    }

    [Fact]
    public void TheOpeningScenePlaysOnlyAtTheFirstStart()
    {
        GameBoot.StartGame();
        _game.RunUntil(() => OpeningScene != null);
        _game.RunUntil(() => _game.AcceptsInput);
        // Five more seconds would reveal a scene that only starts after input is accepted.
        _game.RunFor(5);
        Assert.Null(OpeningScene);

        _game.Close();
        GameBoot.StartGame();
        _game.RunUntil(() => _game.AcceptsInput);
        // The single play is that of the first start, so the second start must have added none.
        Assert.Equal(1, OpeningScenePlayCount);
    }

    [Fact]
    public void TheOpeningScenePlaysWhenTheGameStartsAgainAfterAnErrorInTheFirstStart()
    {
        // The expected text is the name of the listener below, and nameof keeps the two equal if
        // it is renamed.
        _game.ExpectedErrorText = nameof(ThrowAtFirstScene);
        // The restart removes this listener.
        Log.LineWritten += ThrowAtFirstScene;
        GameBoot.StartGame();
        _game.RunUntil(() => _game.AcceptsInput);

        Assert.Contains("The game could not start", Assert.Single(_game.LoggedExpectedErrors));
        // The count covers the failed start and the one after it, so the scene must have played in
        // just one of them.
        Assert.Equal(1, OpeningScenePlayCount);

        static void ThrowAtFirstScene(string line)
        {
            // The exception is thrown out of the code that writes this log line, which makes the
            // start fail at that point.
            if (line.Contains("Trigger: StartSceneLoading"))
                throw new InvalidOperationException();
        }
    }

    [Fact]
    public void TheOpeningScenePlaysWhileTheRemoteConfigurationLoads()
    {
        _game.StartFakeOnlineServices().ConfigurationServiceState = FakeOnlineServiceState.Slow;
        GameBoot.StartGame();
        _game.RunUntil(() => OpeningScene != null);
        // The scene is already visible here although the configuration is not active yet, so the
        // scene did not wait for it.
        Assert.False(CurrentGame.IsRemoteConfigActivated);
        _game.RunUntil(() => _game.AcceptsInput);
        Assert.Null(OpeningScene);
        Assert.Equal(1, OpeningScenePlayCount);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void TheOpeningSceneCanBeSkippedAfterTwoSeconds(bool pressesEscape)
    {
        GameBoot.StartGame();
        _game.RunUntil(() => OpeningScene != null);
        // The Escape key cannot skip the scene yet.
        _game.PressKey(Key.Escape);
        // Stops 0.3 seconds before skipping is allowed. The 0.8 seconds that follow lead to about
        // 0.5 seconds after that moment.
        _game.RunFor(CinematicView.SecondsUntilSkippable - 0.3f);
        Assert.Null(HeadlessEngine.FindVisibleNode("SkipButton"));
        Assert.NotNull(OpeningScene);
        _game.RunFor(0.8f);
        if (pressesEscape)
            _game.PressKey(Key.Escape);
        else
            _game.Tap("SkipButton");
        _game.RunFor(1);
        Assert.True(_game.AcceptsInput);
    }

    [Theory]
    [InlineData("new")]
    [InlineData("known")]
    [InlineData("restarted")]
    public void TheSplashScreenShowsItsPartsOneAfterTheOther(string startKind)
    {
        // A "new" player has no earlier start. A "known" player has played and closed the game,
        // and a "restarted" one goes through the restart inside the running app.
        if (startKind != "new")
            _game.Start().SkipIntroductionPopups();
        if (startKind == "known")
            _game.Close();
        // Set only after the preparing start, so that just the recorded start meets slow services.
        _game.StartFakeOnlineServices().SetAllServiceStates(FakeOnlineServiceState.Slow);
        if (startKind == "restarted")
            _game.GameRoot.GameRestart.RestartApp();
        else
            GameBoot.StartGame();

        // These outlive the single frame: each frame is compared with the parts of the frame
        // before, and only differences are written.
        var (changes, visibleBefore, shownTexts) = (new StringWriter(), new HashSet<string>(), new List<string>());
        _game.FrameCompleted += RecordChangesOfSplashScreen;
        // A known player's start does not wait for services, so a slow computer makes it longer.
        for (var frames = 0; !_game.AcceptsInput && frames < 3000; frames++)
            _game.RunFrames(1, startKind == "known" ? 0.1f : 1 / 60f);
        SnapshotRecorder.CompareWithRecordedSnapshot($"wait {startKind}", changes.ToString());

        void RecordChangesOfSplashScreen()
        {
            // The game root can still be missing in early frames. Returning here keeps the
            // remembered parts, so hiding the whole splash screen writes no lines.
            if (_game.GameRoot?.SplashScreen is not { Node.IsActiveInTree: true } splash)
                return;
            // The title counts as visible only at its full size.
            var isGrowing = splash.Title.Scale.X < 0.95f;
            var now = VisibleElement
                .FindVisibleElements(isExcluded: node =>
                    !node.IsSelfOrDescendantOf(splash.Node) || (isGrowing && node.IsSelfOrDescendantOf(splash.Title))
                )
                .Where(part => part.Opacity > 0.9f)
                .Select(DescribePart)
                .ToHashSet();
            // Vanished parts come before new ones, and both are sorted, because a hash set has no
            // dependable order and the snapshot is compared as text.
            foreach (var part in visibleBefore.Except(now).Order(StringComparer.Ordinal))
                changes.WriteLine($"- {part}");
            foreach (var part in now.Except(visibleBefore).Order(StringComparer.Ordinal))
                changes.WriteLine($"+ {part}");
            visibleBefore = now;

            string DescribePart(VisibleElement part)
            {
                if (part.DrawnComponent != splash.LoadingBarText)
                    return $"{part.DrawnComponent.Node.Parent?.Name}/{part.DrawnComponent.Node.Name}";
                // The text is chosen at random.
                var line = SnapshotRecorder.RemoveNumbers(splash.LoadingBarText.Text);
                // Only the last text is compared. Without their numbers, "Step 1" and "Step 2"
                // count as the same line, while a different text gets the next number, even if it
                // was shown earlier.
                if (shownTexts.LastOrDefault() != line)
                    shownTexts.Add(line);
                return $"line {shownTexts.Count}";
            }
        }
    }

    [TheoryWithGameFonts]
    [InlineData("", null)]
    [InlineData("https://ribbonroom.example/terms", "https://ribbonroom.example/terms")]
    public void TheTermsAreALinkOnlyIfTheirUrlIsConfigured(string configuredUrl, string? expectedUrl)
    {
        // Stays null unless one of the taps opens a link, which is what the first case expects.
        string? openedUrl = null;
        Device.UrlOpener = url => openedUrl = url;
        AppSettings.SettingOverridesByName["TermsOfServiceUrl"] = configuredUrl;
        GameBoot.StartGame();
        _game.RunUntil(() => OpeningScene != null);
        _game.RunFor(0.5f);
        // Single also requires that exactly one such line is active in the scene.
        var line = OpeningScene!.Node.GetComponentsInChildren<TermsAndPrivacyLinks>(activeOnly: true).Single();
        // The link is somewhere in this line of text.
        for (var x = -500; x <= 500; x += 20)
            _game.Tap(Camera.WorldToScreen(line.Node.LocalToWorld(new Vector2(x, 0))));
        Assert.Equal(expectedUrl, openedUrl);
    }
}
