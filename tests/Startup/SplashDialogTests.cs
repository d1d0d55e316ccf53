/*
 * Checks the dialogs that can hold up the start (updates, remote messages, support) and the popup
 * for a lost connection. A test publishes remote settings as files in a copy of the content
 * folder, starts the game, and then presses keys, taps or raises events. Settings must be
 * published before the start that is to read them. StartUntilDialogOpens stops at an open dialog,
 * while waiting for the game to be idle only succeeds once nothing blocks the start any more.
 * Addresses that the game opens are collected in _openedUrls instead of reaching a browser.
 */
namespace Tests.StartupTests;

public sealed class SplashDialogTests : IDisposable
{
    /// <summary>
    /// Created before the game and disposed of after it, so that the folder exists as long as the
    /// game may read it.
    /// </summary>
    private readonly ContentFolderCopy _content = new();
    private readonly HeadlessGame _game = new();
    private readonly List<string> _openedUrls = [];

    public SplashDialogTests() => Device.UrlOpener = _openedUrls.Add;

    public void Dispose()
    {
        // The opener is static and would otherwise still write to this test's list during later
        // tests.
        Device.UrlOpener = null;
        _game.Dispose();
        _content.Dispose();
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AnOptionalUpdateStopsTheStartOnlyUntilItIsDeclined(bool pressesEscape)
    {
        PublishOptionalUpdate();
        var popup = StartUntilDialogOpens<UpdateRequiredPopup>();
        // The progress display must be hidden while the dialog is open.
        Assert.False(_game.GameRoot.SplashScreen.ProgressRoot.Active);

        if (pressesEscape)
            _game.PressKey(Key.Escape);
        else
            _game.Tap("CancelButtonParent");
        Assert.False(popup.IsShown);
        // Times out if the start does not continue.
        _game.RunUntilIdle();
    }

    [Fact]
    public void AnUpdateWithAnUnknownDescriptionShowsTheDefaultDescription()
    {
        PublishOptionalUpdate(descriptionId: "unknown");
        var popup = StartUntilDialogOpens<UpdateRequiredPopup>();
        Assert.Equal(LocalizedTexts.Get("key_update_desc_0"), popup.DescriptionText.Text);
    }

    /// <summary>
    /// The dialog can be declined because only max_version is high; force_version stays low. A
    /// forced update sets both to 9.0.0.
    /// </summary>
    private void PublishOptionalUpdate(string descriptionId = "0") =>
        PublishFeature(
            RemoteFeatures.MainSwitches.Key,
            new
            {
                max_version = "9.0.0",
                force_version = "1.0.0",
                update_desc = descriptionId,
            }
        );

    [Fact]
    public void AForcedUpdateOffersOnlyTheStoreAndSupport()
    {
        const string PositionOutsidePopup = "px:560,300";
        PublishForcedUpdate();
        var popup = StartUntilDialogOpens<UpdateRequiredPopup>();
        // Neither a tap outside the popup nor waiting closes it, and it has no button for that.
        _game.Tap(PositionOutsidePopup);
        // The wait serves two checks: the help button appears, and the popup does not close by
        // itself.
        Assert.True(IsHelpButtonShownAfterWaiting(SecondsUntilHelpButtonIsCertainlyShown));
        Assert.True(popup.IsShown);
        Assert.Null(HeadlessEngine.FindVisibleNode("UpdateRequiredPopup/CloseButton"));
        Assert.Null(HeadlessEngine.FindVisibleNode("UpdateRequiredPopup/CancelButtonParent"));

        // The support popup replaces the update popup until it is closed.
        _game.Tap("HelpButton/Button");
        _game.RunFor(0.5f);
        Assert.False(popup.IsShown);
        _game.Tap("SplashScreenSupportPopup/CloseButton");
        _game.RunFor(0.5f);

        const string StoreButton = "UpdateRequiredPopup/GreenButton";
        _game.Tap(StoreButton);
        Assert.Equal([AppSettings.Get("MarketUrl")], _openedUrls);
        // Opening the store does not release the start, so the player still cannot get into the
        // game.
        Assert.False(_game.GameRoot.Progress.IsMainSceneStarted);
    }

    [Fact]
    public void TheTimeThatThePopupOfAForcedUpdateWasOpenIsReported()
    {
        PublishForcedUpdate();
        // Recording begins before the start, or the first opening would be missed.
        var screens = new RecordedBusEvents<AnalyticsEvents.PopupOpenedOrClosed>();
        StartUntilDialogOpens<UpdateRequiredPopup>();
        _game.RunFor(SecondsUntilHelpButtonIsCertainlyShown);
        // The support popup replaces the update popup, which opens again afterwards.
        _game.Tap("HelpButton/Button");
        _game.RunFor(0.5f);
        _game.Tap("SplashScreenSupportPopup/CloseButton");
        _game.RunFor(0.5f);

        // Other popups may report too, so only those of the forced update are kept.
        var reports = screens.Where(screen => screen.PopupName == "force_update").ToList();
        Assert.Equal(["opened", "closed", "opened"], reports.Select(screen => screen.IsClosed ? "closed" : "opened"));
        // The second report is the first closing. Its duration must lie between 25,000 and 30,000
        // ms, which leaves room for the half second after opening and for the tap.
        const int MinMsOpen = SecondsUntilHelpButtonIsCertainlyShown * 1000,
            ToleranceMs = 5000;
        Assert.InRange(reports[1].OpenDurationMs, MinMsOpen, MinMsOpen + ToleranceMs);
    }

    private void PublishForcedUpdate() =>
        PublishFeature(RemoteFeatures.MainSwitches.Key, new { max_version = "9.0.0", force_version = "9.0.0" });

    [Fact]
    public void TheHelpButtonAppearsAfterTwentySeconds()
    {
        StartAndStayOnSplashScreen();
        // The waits add up: the button is still hidden after 20 seconds and visible after 23.
        Assert.False(IsHelpButtonShownAfterWaiting(20));
        Assert.True(IsHelpButtonShownAfterWaiting(3));
    }

    [Fact]
    public void TheHelpButtonDisappearsForTwelveSecondsWhenADownloadMakesProgress()
    {
        StartAndStayOnSplashScreen();
        Assert.True(IsHelpButtonShownAfterWaiting(SecondsUntilHelpButtonIsCertainlyShown));

        // Progress hides the button and begins a new, shorter wait. It is still hidden after 12
        // seconds and back after 14.
        EventBus<SplashScreenEvents.DownloadProgressChanged>.Raise(new());
        Assert.False(IsHelpButtonShownAfterWaiting(12));
        Assert.True(IsHelpButtonShownAfterWaiting(2));
    }

    [Fact]
    public void TheHelpButtonStaysHiddenUntilThePlayerHasRetriedTheDownloadOnce()
    {
        StartAndStayOnSplashScreen();
        EventBus<SplashScreenEvents.DownloadProgressChanged>.Raise(new());
        SimulateOpeningOfDownloadPopup();
        // Thirty seconds is well beyond the 14 after which progress alone would bring the button
        // back, so it is the download popup that keeps it hidden.
        Assert.False(IsHelpButtonShownAfterWaiting(30));

        // After the first retry, the button appears within 14 seconds.
        EventBus<BoardEvents.RetryContentDownload>.Raise(new());
        SimulateOpeningOfDownloadPopup();
        Assert.False(IsHelpButtonShownAfterWaiting(12));
        Assert.True(IsHelpButtonShownAfterWaiting(2));

        // The game calls this method when it opens the popup in which the player can start or retry the download.
        void SimulateOpeningOfDownloadPopup() => _game.GameRoot.SplashScreen.HelpButton.KeepHiddenUntilFirstDownloadRetry();
    }

    [Fact]
    public void DownloadProgressClosesTheSupportPopupAndTheHelpButtonReturnsLater()
    {
        var updatePopup = StartAndStayOnSplashScreen();
        Assert.True(IsHelpButtonShownAfterWaiting(SecondsUntilHelpButtonIsCertainlyShown));
        _game.Tap("HelpButton/Button");
        EventBus<SplashScreenEvents.DownloadProgressChanged>.Raise(new());
        // No time passes between the event and this check, so the support popup must close, and
        // the update popup return, at once.
        Assert.True(updatePopup.IsShown);
        Assert.True(IsHelpButtonShownAfterWaiting(14));
    }

    [Fact]
    public void TheSupportPopupHidesTheOtherDialogUntilThePlayerWritesAMail()
    {
        var updatePopup = StartAndStayOnSplashScreen();
        Assert.True(IsHelpButtonShownAfterWaiting(SecondsUntilHelpButtonIsCertainlyShown));
        _game.Tap("HelpButton/Button");
        _game.RunFor(0.5f);
        Assert.False(updatePopup.IsShown);
        Assert.False(_game.GameRoot.SplashScreen.HelpButton.IsShown);

        const string MailButton = "SplashScreenSupportPopup/GreenButton";
        _game.Tap(MailButton);
        Assert.True(updatePopup.IsShown);
        // Assert.Single also fails if the tap opened the mail twice.
        Assert.StartsWith("mailto:", Assert.Single(_openedUrls));
    }

    /// <summary>
    /// A forced update is used because it cannot be declined, so the game stays on the splash
    /// screen for as long as a test needs.
    /// </summary>
    private UpdateRequiredPopup StartAndStayOnSplashScreen()
    {
        PublishForcedUpdate();
        return StartUntilDialogOpens<UpdateRequiredPopup>();
    }

    /// <summary>
    /// A little more than the 23 seconds after which the button is known to be visible.
    /// </summary>
    private const int SecondsUntilHelpButtonIsCertainlyShown = 25;

    /// <summary>
    /// Lets the time pass first and then looks once. Waits of successive calls add up, so calls
    /// with 12 and 2 check at 12 and 14 seconds.
    /// </summary>
    private bool IsHelpButtonShownAfterWaiting(float seconds)
    {
        _game.RunFor(seconds);
        return _game.GameRoot.SplashScreen.HelpButton.IsShown;
    }

    [FactWithGameFonts]
    public void AVeryLongRemoteMessageCanBeScrolled()
    {
        // 200 sentences of 18 characters, with spaces between them, make 3799 characters, far more
        // than the popup can show at once.
        PublishOneTimeMessage(string.Join(' ', Enumerable.Repeat("We are very sorry.", 200)));
        var popup = StartUntilDialogOpens<SplashScreenMessagePopup>();
        _game.RunFor(1);
        var scroll = popup.DescriptionText.Node.Parent!.GetComponent<ScrollView>()!;
        Assert.False(popup.DescriptionText.IsTooLargeForNode);
        // Most of the text is below the visible part of the popup.
        Assert.True(scroll.MaxScrollOffset.Y > 1000);
    }

    [Fact]
    public void ARemoteMessageIsNotShownMoreOftenThanConfigured()
    {
        PublishOneTimeMessage("We are very sorry.");
        var popup = StartUntilDialogOpens<SplashScreenMessagePopup>();
        _game.Tap("SplashScreenMessagePopup/CloseButton");
        Assert.False(popup.IsShown);
        _game.RunUntilIdle();

        // The start would not end if the message opened again.
        _game.Restart();
        Assert.True(_game.AcceptsInput);
    }

    [Fact]
    public void ARemoteMessageIsNotShownAgainAfterThePlayerHasWrittenAMail()
    {
        // Five showings are allowed, so the limit cannot be why the second start shows no message.
        // Only the mail can.
        PublishMessage(maxShownCount: 5, "outage", ("en", "Hello"));
        StartUntilDialogOpens<SplashScreenMessagePopup>();
        _game.Tap(MailButtonOfMessage);
        _game.RunUntilIdle();

        // The start would not end if the message opened again.
        _game.Restart();
        Assert.True(_game.AcceptsInput);
    }

    [Fact]
    public void ARemoteMessageIsShownInTheLanguageOfTheGame()
    {
        // German comes first in the list, so a game that simply took the first text would fail.
        PublishMessage(maxShownCount: 1, "outage", ("de", "Hallo"), ("en", "Hello"));
        Assert.Equal("Hello", StartUntilDialogOpens<SplashScreenMessagePopup>().DescriptionText.Text);
    }

    private const string MailButtonOfMessage = "SplashScreenMessagePopup/GreenButton";

    private void PublishOneTimeMessage(string message) => PublishMessage(maxShownCount: 1, "apology", ("en", message));

    /// <summary>
    /// The limit on showings goes into retry, and the source is what the support mail later names
    /// in its last line.
    /// </summary>
    private void PublishMessage(int maxShownCount, string source, params (string Language, string Text)[] texts) =>
        PublishFeature(
            RemoteFeatures.SplashDialog.Key,
            new
            {
                retry = maxShownCount,
                attribute = source,
                msg_list = texts.Select(text => new { lang = text.Language, msg = text.Text }),
            }
        );

    [Fact]
    public void TheSupportMailOfARemoteMessageContainsThePathsOfTheLogAndOfACompleteSaveFile()
    {
        const string Source = "outage";
        // The message has to open in both starts, so a limit of one would not be enough.
        PublishMessage(maxShownCount: 5, Source, ("en", "Hello"));
        // The mail can only contain a save from an earlier start.
        CreateSaveAtFirstStart();
        StartUntilDialogOpens<SplashScreenMessagePopup>();
        PlayerDataFiles.WriteText(LogFile.LatestPath, "");
        _game.Tap(MailButtonOfMessage);
        _game.RunUntilIdle();

        var (logFile, saveFile) = (PlayerDataFiles.GetPath(LogFile.LatestPath), PlayerDataFiles.GetPath(SupportMail.AttachedSavePath));
        var mailUrl = Assert.Single(_openedUrls);
        const int MaxLengthOfMailUrl = 2000;
        Assert.InRange(mailUrl.Length, 0, MaxLengthOfMailUrl);
        // The address is unescaped before the comparison, because line breaks and path characters
        // are encoded in it. The log comes first, then the save, then the source.
        Assert.EndsWith($"\r\n{logFile}\r\n{saveFile}\r\nSource: {Source}", Uri.UnescapeDataString(mailUrl));

        // Each line of the attached save is compressed on its own, so the text is split first and
        // each part is unpacked separately. The player's data comes first and the installation's
        // second.
        var parts = PlayerDataFiles.ReadText(SupportMail.AttachedSavePath)!.Split('\n').Select(JsonUtils.Decompress).ToList();
        Assert.StartsWith("{\"User\"", parts[0]);
        Assert.Contains(Installation.DeviceId, parts[1]);

        // Closes the message and lets the start finish, because a start held up by the dialog
        // would leave no complete save.
        void CreateSaveAtFirstStart()
        {
            StartUntilDialogOpens<SplashScreenMessagePopup>();
            _game.Tap("SplashScreenMessagePopup/CloseButton");
            _game.RunUntilIdle();
            _game.Close();
        }
    }

    /// <summary>The first start downloads the picture, but does not wait for it.</summary>
    [Fact]
    public void TheSplashScreenShowsTheRemotePictureFromTheSecondStartOn() =>
        Assert.True(DoesSecondStartShowRemotePicture(isEnabled: true, Sprite.Get("coin").ToPng()));

    [Fact]
    public void TheSplashScreenDoesNotShowARemotePictureThatIsSwitchedOff() =>
        Assert.False(DoesSecondStartShowRemotePicture(isEnabled: false, Sprite.Get("coin").ToPng()));

    [Fact]
    public void TheSplashScreenDoesNotShowARemotePictureThatIsNoImage() =>
        Assert.False(DoesSecondStartShowRemotePicture(isEnabled: true, "<html>"u8.ToArray()));

    /// <summary>
    /// Recognizes the remote picture only by its size: the first start shows the built-in one, and
    /// a different size at the second start means that it was replaced. A served picture must
    /// therefore differ in size from the built-in one.
    /// </summary>
    private bool DoesSecondStartShowRemotePicture(bool isEnabled, byte[] remotePicture)
    {
        const string Address = "https://pictures.example/spring.png";
        PublishFeature(RemoteFeatures.MainSwitches.Key, new { use_concept_splash = isEnabled, concept_splash = Address });
        Http.AddLocalServer(Address, _ => new(200) { Bytes = remotePicture });
        var sizeAtFirstStart = StartAndGetPictureSize();
        _game.Close();
        return sizeAtFirstStart != StartAndGetPictureSize();

        Vector2 StartAndGetPictureSize()
        {
            // The extra second gives the download of the first start time to finish before the
            // game is closed.
            _game.Start().RunFor(1);
            return _game.GameRoot.SplashScreen.SplashScreenBackground.Sprite!.SizeInPoints;
        }
    }

    [Fact]
    public void TheNoConnectionPopupOpensIfTheGoOnlineReminderIsActive()
    {
        var popup = StartAndGoOffline("ACTIVE");
        Assert.True(popup.IsShown);
    }

    [Fact]
    public void TheEscapeKeyClosesTheNoConnectionPopupButDoesNotLeaveTheBoard()
    {
        var popup = StartAndGoOffline("ACTIVE");
        // The connection returns first, so that the popup has no reason to open again after the
        // key press.
        Device.IsOnline = true;
        _game.PressKey(Key.Escape);
        _game.RunFor(2);
        Assert.False(popup.IsShown);
        // One key press may do only one thing: close the popup, not also leave the board.
        Assert.Equal("board", _game.ScreenName);

        _game.Tap("HomeButton");
        _game.RunFor(2);
        Assert.Equal("home", _game.ScreenName);
    }

    [Fact]
    public void TheGameCanBePlayedOfflineIfTheGoOnlineReminderIsInactive()
    {
        var popup = StartAndGoOffline("inactive");
        Assert.False(popup.IsShown);

        // Without a popup, the Escape key leads from the board to the home screen.
        _game.PressKey(Key.Escape);
        _game.RunFor(2);
        Assert.False(popup.IsShown);
        Assert.Equal("home", _game.ScreenName);
        _game.Tap("PlayButton");
        _game.RunFor(2);
        Assert.Equal("board", _game.ScreenName);
    }

    /// <summary>
    /// Starts online and loses the connection only afterwards. The second that follows is longer
    /// than the popup's delay of half a second. The popup is found even while it is closed, so
    /// callers must ask IsShown.
    /// </summary>
    private NoConnectionPopup StartAndGoOffline(string goOnlineReminderStatus)
    {
        PublishFeature(
            RemoteFeatures.GoOnlineReminder.Key,
            new { OnlineLogicStatus = goOnlineReminderStatus, PopupShowIntervalSeconds = 120 }
        );
        _game.Start();
        Device.IsOnline = false;
        _game.RunFor(1);
        return Node.Root.GetComponentInChildren<NoConnectionPopup>()!;
    }

    [Fact]
    public void TheNoConnectionPopupOpensHalfASecondAfterEvenAVeryShortInterruption()
    {
        var popup = StartAndGoOfflineForOneFrame(secondsUntilPopupOpensAgain: 120);
        // The connection is already back, so only the earlier interruption can open the popup: not
        // yet after 0.4 seconds, but after 0.6.
        _game.RunFor(0.4f);
        Assert.False(popup.IsShown);
        _game.RunFor(0.2f);
        Assert.True(popup.IsShown);
    }

    [Fact]
    public void TheNoConnectionPopupNoLongerBlocksInputAfterItIsClosed()
    {
        var popup = StartAndGoOfflineForOneFrame(secondsUntilPopupOpensAgain: 120);
        CloseNoConnectionPopupAfterItOpens();
        Assert.False(popup.IsShown);
        // An open popup takes all input for itself. If this stayed set, the game would ignore taps
        // after the popup had closed.
        Assert.Null(Pointer.OnlyNodeReceivingInput);
    }

    [Fact]
    public void TheNoConnectionPopupOpensAgainAfterTheConfiguredInterval()
    {
        var popup = StartAndGoOfflineForOneFrame(secondsUntilPopupOpensAgain: 120);
        CloseNoConnectionPopupAfterItOpens();

        // One second has already passed since the tap, so the popup is still closed after about
        // 116 seconds and open again after about 121.
        _game.RunFrames(115, secondsPerFrame: 1);
        Assert.False(popup.IsShown);
        _game.RunFrames(5, secondsPerFrame: 1);
        Assert.True(popup.IsShown);
    }

    [Fact]
    public void TheNoConnectionPopupDoesNotOpenAgainIfNoIntervalIsConfigured()
    {
        var popup = StartAndGoOfflineForOneFrame(secondsUntilPopupOpensAgain: 0);
        CloseNoConnectionPopupAfterItOpens();

        // An interval of 0 turns the repetition off; it does not mean that the popup opens again
        // immediately.
        _game.RunFrames(120, secondsPerFrame: 1);
        Assert.False(popup.IsShown);
    }

    [Fact]
    public void ANewConfigurationClosesTheNoConnectionPopup()
    {
        var popup = StartAndGoOfflineForOneFrame(secondsUntilPopupOpensAgain: 120);
        _game.RunFor(0.6f);
        Assert.True(popup.IsShown);
        EventBus<SplashScreenEvents.RemoteConfigActivated>.Raise(new());
        // No frame runs in between, so the popup has to close while the event is being raised.
        Assert.False(popup.IsShown);
    }

    /// <summary>
    /// The connection is lost just long enough for the game to notice, and is back before the
    /// popup's delay ends. The popup is therefore still closed when this returns.
    /// </summary>
    private NoConnectionPopup StartAndGoOfflineForOneFrame(int secondsUntilPopupOpensAgain)
    {
        PublishFeature(
            RemoteFeatures.GoOnlineReminder.Key,
            new { OnlineLogicStatus = "ACTIVE", PopupShowIntervalSeconds = secondsUntilPopupOpensAgain }
        );
        _game.Start();
        Device.IsOnline = false;
        _game.RunFrames();
        Device.IsOnline = true;
        return Node.Root.GetComponentInChildren<NoConnectionPopup>()!;
    }

    /// <summary>
    /// Waits 0.6 seconds because the popup opens after half a second; an earlier tap would find no
    /// button. The last second lets it finish closing.
    /// </summary>
    private void CloseNoConnectionPopupAfterItOpens()
    {
        _game.RunFor(0.6f);
        _game.Tap("NoConnectionPopup/GreenButton");
        _game.RunFor(1);
    }

    [Fact]
    public void TheGoOnlineReminderStaysActiveIfItsStatusInTheNewConfigIsEmpty()
    {
        PublishFeature(RemoteFeatures.GoOnlineReminder.Key, new { OnlineLogicStatus = "ACTIVE" });
        // This start must take in the active status before the file is replaced, because the test
        // is about what remains of it.
        _game.Start();
        PublishFeature(RemoteFeatures.GoOnlineReminder.Key, new { OnlineLogicStatus = "" });
        _game.Restart();
        Assert.True(GoOnlineReminderSettings.Instance!.Config.IsOnlineLogicActive);
    }

    /// <summary>
    /// Writes the value as the only rule of the feature, so that it applies to every player.
    /// Publishing the same feature again replaces its file, and a start is needed to read it.
    /// </summary>
    private void PublishFeature(string feature, object value) =>
        _content.WriteFile(
            $"service/default/{feature}.json",
            JsonUtils.SerializeWithRetries(new { Rules = new[] { new { Force = value } } })
        );

    /// <summary>
    /// Starts the game without waiting for the start to finish, because the dialog holds it up.
    /// RunUntil gives up if the dialog does not appear in time, and the extra half second lets it
    /// finish opening.
    /// </summary>
    private T StartUntilDialogOpens<T>()
        where T : SplashDialog
    {
        GameBoot.StartGame();
        _game.RunUntil(() => Node.Root.GetComponentInChildren<T>() != null, 3);
        _game.RunFor(0.5f);
        return Node.Root.GetComponentInChildren<T>()!;
    }
}
