using Tests.EngineTests;

namespace Tests.StartupTests;

/// <summary>The dialogs that can open above the splash screen: updates, remote messages, support and a lost connection.</summary>
public sealed class SplashDialogTests : IDisposable
{
    private readonly ContentCopy _content = new();
    private readonly HeadlessGame _game = new();
    private readonly List<string> _openedUrls = [];

    public SplashDialogTests() => Device.UrlOpener = _openedUrls.Add;

    public void Dispose()
    {
        Device.UrlOpener = null;
        _game.Dispose();
        _content.Dispose();
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AnOptionalUpdateCanBeDeclined(bool byKey)
    {
        PublishFeature(
            RemoteFeatures.MainSwitches.Key,
            new
            {
                max_version = "9.0.0",
                force_version = "1.0.0",
                update_desc = "unworded",
            }
        );
        var popup = StartUntilDialogOpens<UpdateRequiredPopup>();
        Assert.Equal(LocalizedTexts.Get("key_update_desc_0"), popup.DescriptionText.Text);
        // The start does not continue behind the popup.
        Assert.False(_game.Master.SplashScreen.ProgressRoot.Active);

        if (byKey)
            _game.PressKey(Key.Escape);
        else
            _game.Tap("CancelParent");
        Assert.False(popup.IsShown);
        _game.RunUntilIdle();
    }

    [Fact]
    public void AForcedUpdateOffersOnlyTheStoreAndSupport()
    {
        PublishFeature(RemoteFeatures.MainSwitches.Key, new { max_version = "9.0.0", force_version = "9.0.0" });
        var screens = new RecordedEvents<ReportEvents.PopupStatusChanged>();
        var popup = StartUntilDialogOpens<UpdateRequiredPopup>();
        _game.Tap("px:560,300");
        _game.RunFor(25);
        Assert.True(popup.IsShown);
        Assert.Null(
            HeadlessEngine.FindVisibleNode("UpdateRequiredPopup/CloseButton")
                ?? HeadlessEngine.FindVisibleNode("UpdateRequiredPopup/CancelParent")
        );

        _game.Tap("HelpButton/Button");
        _game.RunFor(0.5f);
        Assert.False(popup.IsShown);
        _game.Tap("SplashScreenSupportPopup/CloseButton");
        _game.RunFor(0.5f);
        _game.Tap("UpdateRequiredPopup/GreenButton");

        Assert.Equal([Settings.Get("MarketUrl")], _openedUrls);
        var reports = screens.Where(screen => screen.PopupName == "force_update").ToList();
        Assert.Equal([false, true, false], reports.Select(screen => screen.IsClosed));
        Assert.InRange(reports[1].DurationMs, 25_000, 30_000);
        Assert.False(_game.Master.IsMainSceneStarted);
    }

    [Fact]
    public void TheHelpButtonAppearsOnlyAfterAWaitWithoutProgress()
    {
        PublishFeature(RemoteFeatures.MainSwitches.Key, new { max_version = "9.0.0", force_version = "9.0.0" });
        var popup = StartUntilDialogOpens<UpdateRequiredPopup>();
        // The button appears after more than 20 seconds at first, and after more than 12 since the last progress of a download.
        Assert.False(IsHelpShownAfter(20));
        Assert.True(IsHelpShownAfter(3));
        EventBus<SplashScreenEvents.DownloadProgressChanged>.Raise(new());
        Assert.False(IsHelpShownAfter(12));
        Assert.True(IsHelpShownAfter(2));

        // While a popup offers to retry the download, the button stays hidden until the first retry.
        EventBus<SplashScreenEvents.DownloadProgressChanged>.Raise(new());
        _game.Master.SplashScreen.HelpButton.SkipWaitBeforeFirstRetry();
        Assert.False(IsHelpShownAfter(30));
        EventBus<BoardEvents.RetryContentDownload>.Raise(new());
        _game.Master.SplashScreen.HelpButton.SkipWaitBeforeFirstRetry();
        Assert.False(IsHelpShownAfter(12));
        Assert.True(IsHelpShownAfter(2));

        // The support popup replaces the other dialog until the download makes progress or the player has written a mail.
        _game.Tap("HelpButton/Button");
        EventBus<SplashScreenEvents.DownloadProgressChanged>.Raise(new());
        Assert.True(popup.IsShown);
        Assert.True(IsHelpShownAfter(14));
        _game.Tap("HelpButton/Button");
        _game.RunFor(0.5f);
        Assert.False(popup.IsShown);
        Assert.False(_game.Master.SplashScreen.HelpButton.IsShown);
        _game.Tap("SplashScreenSupportPopup/GreenButton");
        Assert.True(popup.IsShown);
        Assert.StartsWith("mailto:", Assert.Single(_openedUrls));

        bool IsHelpShownAfter(float seconds)
        {
            _game.RunFor(seconds);
            return _game.Master.SplashScreen.HelpButton.IsShown;
        }
    }

    [Fact]
    [NeedsFonts]
    public void AVeryLongRemoteMessageCanBeScrolled()
    {
        var message = string.Join(' ', Enumerable.Repeat("We are very sorry.", 200));
        PublishFeature(
            RemoteFeatures.SplashDialog.Key,
            new
            {
                retry = 1,
                attribute = "long",
                msg_list = new[] { new { lang = "en", msg = message } },
            }
        );
        var popup = StartUntilDialogOpens<SplashScreenMessagePopup>();
        _game.RunFor(1);
        var scroll = popup.DescriptionText.Node.Parent!.GetComponent<ScrollView>()!;
        Assert.False(popup.DescriptionText.IsTooLargeForNode);
        Assert.True(scroll.MaxOffset.Y > 1000);
        _game.Tap("SplashScreenMessagePopup/CloseButton");
        Assert.False(popup.IsShown);
        _game.RunUntilIdle();
        // The message may be shown only once, so the next start does not wait for it.
        _game.Restart();
    }

    [Fact]
    public void TheSupportMailOfTheRemoteDialogNamesLogAndSaveFile()
    {
        PublishFeature(
            RemoteFeatures.SplashDialog.Key,
            new
            {
                retry = 5,
                attribute = "outage",
                msg_list = new[] { new { lang = "de", msg = "Hallo" }, new { lang = "en", msg = "Hello" } },
            }
        );
        Assert.Equal("Hello", StartUntilDialogOpens<SplashScreenMessagePopup>().DescriptionText.Text);
        _game.Tap("SplashScreenMessagePopup/CloseButton");
        _game.RunUntilIdle();
        _game.Close();

        StartUntilDialogOpens<SplashScreenMessagePopup>();
        DataFiles.WriteText(LogFile.LatestPath, "");
        _game.Tap("SplashScreenMessagePopup/GreenButton");
        _game.RunUntilIdle();

        var mail = Assert.Single(_openedUrls);
        Assert.InRange(mail.Length, 0, 2000);
        Assert.EndsWith(
            $"\r\n{DataFiles.GetPath(LogFile.LatestPath)}\r\n{DataFiles.GetPath(SupportMail.SaveFileName)}\r\nSource: outage",
            Uri.UnescapeDataString(mail)
        );
        var parts = DataFiles.ReadText(SupportMail.SaveFileName)!.Split('\n').Select(JsonUtils.Decompress).ToList();
        Assert.StartsWith("{\"User\"", parts[0]);
        Assert.Contains(MasterController.GetDeviceUniqueIdentifier(), parts[1]);
        _game.Restart();
    }

    /// <summary>The first start downloads the picture without waiting for it.</summary>
    [Theory]
    [InlineData(true, true)]
    [InlineData(true, false)]
    [InlineData(false, true)]
    public void TheSplashScreenUsesTheRemotePictureFromTheNextStartOn(bool isEnabled, bool isValidPicture)
    {
        const string Address = "https://pictures.example/spring.png";
        var picture = Sprite.Get("coin").ToPng();
        PublishFeature(RemoteFeatures.MainSwitches.Key, new { use_concept_splash = isEnabled, concept_splash = Address });
        Http.AddLocalServer(Address, _ => new(200) { Bytes = isValidPicture ? picture : "<html>"u8.ToArray() });
        var sizeAtFirstStart = StartAndGetPictureSize();
        _game.Close();
        var sizeAtSecondStart = StartAndGetPictureSize();
        Assert.Equal(isEnabled && isValidPicture, sizeAtFirstStart != sizeAtSecondStart);

        Vector2 StartAndGetPictureSize()
        {
            _game.Start().RunFor(1);
            return _game.Master.SplashScreen.SplashScreenBackground.Sprite!.SizeInPoints;
        }
    }

    [Fact]
    public void TheNoConnectionPopupOpensIfOnlineLogicIsActive()
    {
        var popup = LoseConnectionWithOnlineLogic("ACTIVE");
        Assert.True(popup.IsShown);

        Device.IsOnline = true;
        _game.PressKey(Key.Escape);
        _game.RunFor(2);
        Assert.False(popup.IsShown);
        Assert.Equal("board", _game.ScreenName);
        // The game is playable again.
        _game.Tap("HomeButton");
        _game.RunFor(2);
        Assert.Equal("home", _game.ScreenName);
    }

    [Fact]
    public void WithoutOnlineLogicTheGameContinuesOffline()
    {
        var popup = LoseConnectionWithOnlineLogic("inactive");
        Assert.False(popup.IsShown);

        Device.IsOnline = true;
        // No popup is open, so the Escape key leads from the board to the home screen.
        _game.PressKey(Key.Escape);
        _game.RunFor(2);
        Assert.False(popup.IsShown);
        Assert.Equal("home", _game.ScreenName);
        _game.Tap("PlayButton");
        _game.RunFor(2);
        Assert.Equal("board", _game.ScreenName);
    }

    private NoConnectionPopup LoseConnectionWithOnlineLogic(string status)
    {
        PublishFeature(RemoteFeatures.OnlineLogic.Key, new { OnlineLogicStatus = status, PopupShowIntervalSeconds = 120 });
        _game.Start();
        Device.IsOnline = false;
        _game.RunFor(1);
        return Node.Root.GetComponentInChildren<NoConnectionPopup>()!;
    }

    /// <param name="interval">The configured seconds until the popup opens again; 0 for never.</param>
    [Theory]
    [InlineData(120)]
    [InlineData(0)]
    public void TheNoConnectionPopupOpensAgainAfterTheConfiguredInterval(int interval)
    {
        PublishFeature(RemoteFeatures.OnlineLogic.Key, new { OnlineLogicStatus = "ACTIVE", PopupShowIntervalSeconds = interval });
        _game.Start();
        var popup = Node.Root.GetComponentInChildren<NoConnectionPopup>()!;

        // Even after a very short interruption, the popup opens half a second later.
        Device.IsOnline = false;
        _game.RunFrames();
        Device.IsOnline = true;
        _game.RunFor(0.4f);
        Assert.False(popup.IsShown);
        _game.RunFor(0.2f);
        _game.Tap("NoConnectionPopup/GreenButton");
        _game.RunFor(1);
        Assert.False(popup.IsShown);
        Assert.Null(Pointer.ExclusiveNode);

        _game.RunFrames(115, secondsEach: 1);
        Assert.False(popup.IsShown);
        _game.RunFrames(5, secondsEach: 1);
        Assert.Equal(interval > 0, popup.IsShown);
        // New configuration closes the popup.
        EventBus<SplashScreenEvents.FeaturesActivated>.Raise(new());
        Assert.False(popup.IsShown);
    }

    [Fact]
    public void AnEmptyOnlineLogicStatusKeepsThePreviousOne()
    {
        PublishFeature(RemoteFeatures.OnlineLogic.Key, new { OnlineLogicStatus = "ACTIVE" });
        _game.Start();
        PublishFeature(RemoteFeatures.OnlineLogic.Key, new { OnlineLogicStatus = "" });
        _game.Restart();
        Assert.True(OnlineLogicController.Instance!.Config.IsOnlineLogicActive);
    }

    private void PublishFeature(string feature, object value) =>
        _content.Write($"service/default/{feature}.json", JsonUtils.SerializeWithRetries(new { Rules = new[] { new { Force = value } } }));

    private T StartUntilDialogOpens<T>()
        where T : SplashDialog
    {
        GameBoot.StartGame();
        _game.RunUntil(() => Node.Root.GetComponentInChildren<T>() != null, 3);
        _game.RunFor(0.5f);
        return Node.Root.GetComponentInChildren<T>()!;
    }
}
