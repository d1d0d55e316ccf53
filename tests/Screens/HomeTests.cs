/*
 * Exercises the home screen: the switch between it and the board, the play button, the ways to
 * earn coins, the camera's zoom onto tasks, the prize wheel's icon and a popup shown once. Tests
 * prepare the user with the inherited Arrange, go home, and then read visible nodes, the camera or
 * the user. Arrange has to come before the taps, since the screens are judged by the user it sets
 * up. SwitchLog turns the events of a switch into one list of words, so that their order can be
 * compared in a single assertion.
 */
namespace Tests.ScreensTests;

public class HomeTests : ScreenTest
{
    [Fact]
    public void ASwitchIsAnnouncedInOrderAndOnlyOnce()
    {
        Arrange(user => user.Level = 2);
        // The log is created after Arrange, so events raised while the game is being prepared do
        // not get into the list.
        var order = new SwitchLog();
        Tap("HomeButton");
        Assert.Equal(["request", "unblock", "completed", "meta_main", "post"], order);

        // Home is already shown here, so asking for it again must raise no event at all. The list
        // is cleared first, or the five words of the real switch would still be in it.
        order.Clear();
        SceneController.Instance!.CameraController!.ActivateMetaScreen(isAppOpen: false);
        Assert.Empty(order);
        Assert.Equal("Level 2", TextOf("PlayButtonView/Caption"));
        Tap("PlayButton");
        Assert.Equal(["request", "unblock", "completed", "board_main", "post"], order);
    }

    [Fact]
    public void ThePlayButtonWarnsOfAHardLevel()
    {
        Arrange(user => user.Level = 2);
        Tap("HomeButton");
        // LevelItems counts from zero and levels from one, so level 2 is the item at index 1.
        var level = Balance.BalanceLevelRewardConfig.LevelData.LevelItems[User.Level - 1];
        // The ordinary type comes last, so the test also proves that the label and colour of a
        // hard level go away again.
        foreach (
            var (type, plates, face) in new[]
            {
                ("hard", "HardLevelLabel", "button-violet"),
                ("superhard", "SuperHardLevelLabel", "button-crimson"),
                ("default", "", "button-gold"),
            }
        )
        {
            level.LevelType = type;
            // The type is changed in the loaded config, and the event then gives the screen its
            // cue before the button is read.
            EventBus<TaskEvent.LevelUpDismissed>.Raise(new(User, IsEvent: false));
            // Joining the visible labels checks both at once: none gives an empty text, as the
            // ordinary level expects, and two together would match no row.
            Assert.Equal(plates, string.Join(' ', new[] { "HardLevelLabel", "SuperHardLevelLabel" }.Where(Sees)));
            Assert.Equal(face, HeadlessEngine.Visible("PlayButton")!.Get<Picture>()!.Sprite!.Name);
        }
    }

    [Theory]
    [InlineData("home", "CoinBackground", "key_earncoins_earncoins")]
    [InlineData("home", "TaskButton TaskDoneButton", "key_earncoins_notenoughcoins")]
    [InlineData("board", "CoinBackground", "key_earncoins_earncoins")]
    public void WhoAsksForCoinsIsTakenToWhereTheyAreEarned(string from, string taps, string title)
    {
        // With no coins, the tap on TaskDoneButton in the second case cannot pay for the task and
        // leads to the popup instead.
        Arrange(user => (user.Level, user.Coin) = (2, 0));
        if (from == "home")
            Tap("HomeButton");
        // One string holds the whole path: "TaskButton TaskDoneButton" becomes two taps, in that
        // order.
        foreach (var place in taps.Split(' '))
            Tap(place);
        Assert.Equal(LocalizedTexts.Get(title), PopupManager.GetActivePopup<EarnCoinsPopup>()!.TitleText!.Text);
        Tap("EarnCoinsPopup/PlayButton");
        Assert.Equal(("board", "none"), (Game.ScreenName, Game.PopupName));
    }

    [Fact]
    public void AMakeoverZoomsOntoTheCharacterAndBack()
    {
        Arrange(user => user.Level = 12);
        Tap("HomeButton");
        // Both values are taken before the zoom, as they are the yardstick for the zoom and for
        // the way back.
        var (view, play) = (Camera.CurrentView, Game.Locate("PlayButton"));
        var task = Game.Master.MainBoardData.MetaData.GetMetaTaskItem(1, 2)!;

        CurrentGame.Home?.EnterTask(task);
        Settle();
        // A smaller view height means a closer camera: a height of 10 would have to fall below 7.
        Assert.True(Camera.CurrentView.Height < view.Height * 0.7f);
        Assert.True(Camera.CurrentView.Contains(Node.Root.Find("SkeletonGraphic")!.Get<Figure>()!.BoneWorldPosition("eyes")));
        Assert.False(Sees("PlayButton") || Sees("ShopButton") || Sees("ButtonComponent"));

        SceneController.Instance!.MetaContextService!.HomeUIController.LeaveTask(task);
        Settle();
        // The height must match to three decimals, while the button may be off by less than one
        // unit of distance.
        Assert.Equal(view.Height, Camera.CurrentView.Height, 3);
        Assert.True(Vector2.Distance(play, Game.Locate("PlayButton")) < 1);
    }

    /// <summary>Eyes, hair and clothes lie at different heights.</summary>
    [Fact]
    public void EachKindOfTaskIsSeenFromNearWhereItIsDone()
    {
        Arrange(user => user.Level = 2);
        Tap("HomeButton");
        var (cameras, middle) = (SceneController.Instance!.CameraController, Camera.CurrentView.Center.Y);
        Dictionary<string, double> heights = [];
        foreach (var framing in Game.Master.GameConfig.CameraTypes)
        {
            // The height is noted in the callback of ZoomIn, relative to the resting view, and
            // rounded to two decimals so that the doubles can be compared exactly below. If the
            // callback did not run, the lookup by name would throw.
            cameras.ZoomIn(framing, optionPanel: null, () => heights[framing.Name] = Math.Round(Camera.CurrentView.Center.Y - middle, 2));
            Settle();
            // Zooming out before the next round lets each framing start from the same resting
            // view.
            cameras.ZoomOut(framing, optionPanel: null, new()).Forget();
            Settle();
        }
        Assert.Equal((3.2, 2.8, -0.6), (heights["Makeup"], heights["Face"], heights["Clothes"]));
        Assert.Equal(middle, Camera.CurrentView.Center.Y, 3);
    }

    [Fact]
    public void TheWheelSpunOutComesBackAtMidnight()
    {
        // The wheel is unlocked by level but used up: all jackpots are done and the last free spin
        // was just now.
        Arrange(user =>
            (user.Level, user.AllDailyJackpotCompleted, user.LastFreeSpinCompletedMs) = (
                PrizeWheelFeature.Config.Value.Level,
                true,
                DateUtils.CurrentMillisecond()
            )
        );
        Tap("HomeButton");
        Assert.False(Sees("PrizeWheelIcon/ButtonComponent"));
        // The clock moves by 15 * 3600 = 54,000 seconds. That is less than a day, so the icon
        // cannot be waiting for 24 hours to pass since the last spin.
        Game.MoveClock(15 * 3600);
        Settle();
        Assert.True(Sees("PrizeWheelIcon/ButtonComponent"));
        Assert.False(User.AllDailyJackpotCompleted);
    }

    [Fact]
    public void WhoKnewTheOldScreensIsShownTheNewOnesOnce()
    {
        Game.Master.BoardEntity.InstallVersion = "4.3.9";
        Arrange(user => user.Level = 2);
        Assert.True(Game.ComeHomeTo<NewUIPopup>());
        Assert.NotEqual("", TextOf("NewUIPopup/DescriptionText"));
        Tap("NewUIPopup/OKButton");
        // After the crash only saved data is left, so the popup stays away only if its first
        // showing was saved.
        Game.CrashWhenSaved();
        Assert.False(Game.ComeHomeTo<NewUIPopup>());
    }

    /// <summary>
    /// Being a list itself, the log can be compared directly with the expected words. Each event
    /// adds one word when it arrives, so the order of the list is the order of the events.
    /// </summary>
    private sealed class SwitchLog
        : List<string>,
            IEventReceiver<CameraEvent.CameraChangedRequest>,
            IEventReceiver<CameraEvent.CameraChangeCompleted>,
            IEventReceiver<ReportEvent.ScreenView>,
            IEventReceiver<CameraEvent.CameraChangeCompletedPostEvent>
    {
        public SwitchLog()
        {
            EventBus.Register(this);
            // The end of the input block is recognised by the text of a log line, so rewording
            // that line breaks the expected order in the first test.
            LogManager.Written += line =>
            {
                if (line.Contains("Input enabled.Camera change"))
                    Add("unblock");
            };
        }

        public void OnEvent(CameraEvent.CameraChangedRequest e) => Add("request");

        public void OnEvent(CameraEvent.CameraChangeCompleted e) => Add("completed");

        /// <summary>
        /// The name of the screen is added as it is, which tells a switch to home ("meta_main")
        /// from one to the board ("board_main").
        /// </summary>
        public void OnEvent(ReportEvent.ScreenView e) => Add(e.ScreenName);

        public void OnEvent(CameraEvent.CameraChangeCompletedPostEvent e) => Add("post");
    }
}
