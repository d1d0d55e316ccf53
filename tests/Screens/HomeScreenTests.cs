/*
 * Drives the home screen of the running game and the way to and from the board.
 * RestartWithChangedSave first starts the game with the level, coins or dates that a test needs,
 * and Tap then presses buttons by the names of their nodes. The tests read visible nodes, the
 * camera and the popups afterwards. ScreenChangeLog records the events of a screen change in the
 * order of their arrival.
 */
namespace Tests.ScreensTests;

public class HomeScreenTests : ScreenTestBase
{
    [Fact]
    public void EachChangeOfScreenRaisesItsEventsOnceAndInOrder()
    {
        RestartWithChangedSave(user => user.Level = 2);
        // Created after the restart, so events from the start of the game are not recorded.
        // Clearing it later empties the list but keeps it registered.
        var events = new ScreenChangeLog();
        Tap("HomeButton");
        Assert.Equal(["change requested", "input unblocked", "camera arrived", "meta_main viewed", "change handled"], events);

        events.Clear();
        Tap("PlayButton");
        Assert.Equal(["change requested", "input unblocked", "camera arrived", "board_main viewed", "change handled"], events);
    }

    [Fact]
    public void SwitchingToTheHomeScreenChangesNothingIfItIsAlreadyShown()
    {
        RestartWithChangedSave(user => user.Level = 2);
        Tap("HomeButton");
        var events = new ScreenChangeLog();
        BoardSceneController.Instance!.CameraController!.SwitchToHome(isAppStart: false);
        // A repeated switch must not raise even the first event of a change.
        Assert.Empty(events);
        // The play button still shows the player's level.
        Assert.Equal("Level 2", GetText("PlayButtonView/Caption"));
    }

    [Fact]
    public void ThePlayButtonShowsWhetherTheLevelIsHard()
    {
        RestartWithChangedSave(user => user.Level = 2);
        Tap("HomeButton");
        AssertPlayButton(levelType: "hard", expectedLabels: ["HardLevelLabel"], "button-violet");
        AssertPlayButton(levelType: "superhard", expectedLabels: ["SuperHardLevelLabel"], "button-crimson");
        AssertPlayButton(levelType: "default", expectedLabels: [], "button-gold");

        void AssertPlayButton(string levelType, string[] expectedLabels, string expectedPicture)
        {
            // The list starts at index 0, so the data of level 2 is at index 1. The type is
            // changed in the loaded configuration, which the button reads again when the event
            // below arrives.
            Balance.LevelRewardsConfig.LevelData.LevelItems[User.Level - 1].LevelType = levelType;
            // The button is drawn again after this event.
            EventBus<CustomerTaskEvents.PlayerOrEventLevelUpFinished>.Raise(new(User, IsOnEventBoard: false));
            Assert.Equal(expectedLabels, new[] { "HardLevelLabel", "SuperHardLevelLabel" }.Where(IsVisible));
            Assert.Equal(expectedPicture, HeadlessEngine.FindVisibleNode("PlayButton")!.GetComponent<Picture>()!.Sprite!.Name);
        }
    }

    [Theory]
    [InlineData("home", "key_earncoins_earncoins", "CoinPanel")]
    // The title names the missing coins after an attempt to pay for a makeover.
    [InlineData("home", "key_earncoins_notenoughcoins", "TaskButton", "PayButton")]
    [InlineData("board", "key_earncoins_earncoins", "CoinPanel")]
    public void APlayerWithoutCoinsIsSentToTheBoardToEarnThem(string startScreen, string popupTitleKey, params string[] tappedButtons)
    {
        RestartWithChangedSave(user => (user.Level, user.Coin) = (2, 0));
        // Only the home cases need this tap. The board case continues on the screen that the
        // restart leads to.
        if (startScreen == "home")
            Tap("HomeButton");
        foreach (var button in tappedButtons)
            Tap(button);
        Assert.Equal(LocalizedTexts.Get(popupTitleKey), PopupManager.FindActivePopup<EarnCoinsPopup>()!.TitleText!.Text);
        Tap("EarnCoinsPopup/PlayButton");
        Assert.Equal("board", Game.ScreenName);
        Assert.Equal("none", Game.PopupName);
    }

    [Fact]
    public void AMakeoverZoomsInAndHidesTheButtonsOfTheHomeScreenUntilItEnds()
    {
        RestartWithChangedSave(user => user.Level = 12);
        Tap("HomeButton");
        const float MaxShareOfHeightWhenZoomedIn = 0.7f;
        // Height and button position are recorded before zooming, so that the end of the makeover
        // can be compared with them.
        var normalHeight = Camera.CurrentVisibleArea.Height;
        var playButtonPosition = Game.GetScreenPosition("PlayButton");
        var task = CurrentGame.MainBoardData.MakeoverData.FindTask(characterLevel: 1, taskNo: 2)!;

        BoardSceneController.Instance!.HomeScreenService!.MakeoverTaskSequence.Start(new(task, ScreenForAnalytics: "meta"));
        WaitUntilIdle();
        // Zooming in makes the visible area smaller. Its height must fall below 70 percent of the
        // normal one, with the eyes of the figure still inside.
        Assert.True(Camera.CurrentVisibleArea.Height < MaxShareOfHeightWhenZoomedIn * normalHeight);
        var eyes = Node.Root.FindDescendant("Figure")!.GetComponent<Figure>()!.GetBoneWorldPosition("eyes");
        Assert.True(Camera.CurrentVisibleArea.Contains(eyes));
        const string AnyHomeIcon = "Button";
        // One visible button is enough to fail, since all three must be hidden.
        Assert.False(IsVisible("PlayButton") || IsVisible("ShopButton") || IsVisible(AnyHomeIcon));

        Tap("Option1");
        Tap("ApplyOptionButton");
        Assert.Equal(normalHeight, Camera.CurrentVisibleArea.Height, 3);
        Assert.True(Vector2.Distance(playButtonPosition, Game.GetScreenPosition("PlayButton")) < 1);
    }

    [Fact]
    public void TheCameraMovesToTheHeightOfEyesFaceOrClothesForTheirMakeovers()
    {
        RestartWithChangedSave(user => user.Level = 2);
        Tap("HomeButton");
        var (cameras, normalCenter) = (BoardSceneController.Instance!.CameraController, Camera.CurrentVisibleArea.Center.Y);
        Dictionary<string, double> heights = [];
        foreach (var framing in Game.GameRoot.GameConfig.CameraTypes)
        {
            // The zoom is started without awaiting it, and WaitUntilIdle then runs the game until
            // it has ended. Zooming out before the next framing lets every measurement start from
            // the normal view.
            cameras.ZoomIn(framing, optionPanel: null).FireAndForget();
            WaitUntilIdle();
            heights[framing.Name] = Math.Round(Camera.CurrentVisibleArea.Center.Y - normalCenter, 2);
            cameras.ZoomOut(framing, optionPanel: null).FireAndForget();
            WaitUntilIdle();
        }
        // The heights are measured from the center of the normal view. "Makeup" shows the eyes.
        Assert.Equal(3.2, heights["Makeup"]);
        Assert.Equal(2.8, heights["Face"]);
        Assert.Equal(-0.6, heights["Clothes"]);
        Assert.Equal(normalCenter, Camera.CurrentVisibleArea.Center.Y, 3);
    }

    [Fact]
    public void ThePrizeWheelIsHiddenFromItsLastSpinOfTheDayUntilMidnight()
    {
        // The saved fields call the prize wheel "jackpot".
        RestartWithChangedSave(user =>
            (user.Level, user.AllDailyJackpotCompleted, user.LastFreeSpinCompletedMs) = (
                PrizeWheelFeature.RemoteConfig.Value.Level,
                true,
                DateUtils.GetCurrentUnixMilliseconds()
            )
        );
        Tap("HomeButton");
        Assert.False(IsVisible("PrizeWheelIcon/Button"));
        Game.ShiftClock(SecondsUntilNextDay);
        WaitUntilIdle();
        Assert.True(IsVisible("PrizeWheelIcon/Button"));
        // The new day must also reset the saved flag, not just show the icon.
        Assert.False(User.AllDailyJackpotCompleted);
    }

    [Fact]
    public void APlayerOfAnOldVersionSeesTheRedesignPopupOnce()
    {
        const string VersionBeforeRedesign = "4.3.9";
        // Set before the restart, so that the game starts as one that was installed with this
        // version.
        Game.GameRoot.PlayerSave.InstallVersion = VersionBeforeRedesign;
        RestartWithChangedSave(user => user.Level = 2);
        Assert.True(Game.GoHomeAndClosePopupsUntil<ScreenRedesignIntroPopup>());
        Assert.NotEqual("", GetText("ScreenRedesignIntroPopup/DescriptionText"));
        Tap("ScreenRedesignIntroPopup/OKButton");
        // The second start reads the save again, so the popup stays away only if having seen it
        // was stored.
        Game.SaveThenCrashAndRestart();
        Assert.False(Game.GoHomeAndClosePopupsUntil<ScreenRedesignIntroPopup>());
    }

    /// <summary>
    /// The log is itself the list of its entries, so assertions can compare it directly with the
    /// expected names. Four entries come from events on the bus and "input unblocked" comes from a
    /// log line.
    /// </summary>
    private sealed class ScreenChangeLog
        : List<string>,
            IEventReceiver<ScreenChangeEvents.ScreenChangeStarted>,
            IEventReceiver<ScreenChangeEvents.ScreenChangeCompleted>,
            IEventReceiver<AnalyticsEvents.ScreenViewed>,
            IEventReceiver<ScreenChangeEvents.ScreenReadyForPopups>
    {
        public ScreenChangeLog()
        {
            EventBus.Register(this);
            Log.LineWritten += line =>
            {
                // This step is recognized by the text of the log line alone. Changing that text
                // removes the entry and breaks the expected order.
                if (line.Contains("Input enabled.Camera change"))
                    Add("input unblocked");
            };
        }

        public void OnEvent(ScreenChangeEvents.ScreenChangeStarted e) => Add("change requested");

        public void OnEvent(ScreenChangeEvents.ScreenChangeCompleted e) => Add("camera arrived");

        public void OnEvent(AnalyticsEvents.ScreenViewed e) => Add($"{e.ScreenName} viewed");

        public void OnEvent(ScreenChangeEvents.ScreenReadyForPopups e) => Add("change handled");
    }
}
