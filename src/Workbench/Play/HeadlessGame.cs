namespace Workbench;

/// <summary>Runs the real game without a window and with a simulated clock.</summary>
public partial class HeadlessGame : HeadlessEngine
{
    public HeadlessGame(string? dataFolder = null, int seed = 1, bool isDeveloper = false, bool hasTutorials = false)
        : base(dataFolder, seed, isDeveloper)
    {
        SetTutorialsEnabled(hasTutorials);
        SetPaymentStoreEnabled(isDeveloper);
        AppSettings.SettingOverridesByName[FeatureList.EnabledFeaturesSettingName] = DefaultEnabledFeatureNames;
        RegisterViewClasses();
        OpensFirstDailyGift = hasTutorials;
    }

    /// <summary>The features that are enabled in every new instance; empty for all.</summary>
    public static string DefaultEnabledFeatureNames { get; set; } = "";

    public GameRoot GameRoot => GameRoot.Instance!;
    public UserEntity User => GameRoot.PlayerSave.User;
    public BoardController Board => BoardSceneController.Instance!.BoardController!;

    /// <summary>True if the input is not blocked and no important animation is running.</summary>
    public bool AcceptsInput => GameRoot.Instance is { Progress.IsMainSceneStarted: true } && !InputBlocker.IsAnyBlockActive;

    /// <summary>True if the player can use the pointer, even if an important animation is running.</summary>
    public bool AcceptsPointer => GameRoot.Instance is { Progress.IsMainSceneStarted: true } && !Pointer.IsBlocked;

    public string ScreenName =>
        BoardSceneController.Instance is null ? "splash"
        : CurrentGame.IsBoardShown ? "board"
        : "home";

    public string PopupName => PopupManager.FindPopupInTopLayer<BasePopup>()?.GetType().Name ?? "none";

    /// <summary>Folders of packs that the game uses as if it had downloaded them.</summary>
    public IReadOnlyCollection<string> LocalContentPackFolders { get; set; } = [];

    /// <summary>
    /// If false, the first daily gift opens only when its icon is clicked, so that it does not interrupt nearly every test. In scripts and
    /// in games with tutorials, it opens as it does for players.
    /// </summary>
    public bool OpensFirstDailyGift { get; set; }

    /// <summary>Takes effect at the next start. Without tutorials, the player counts as experienced.</summary>
    public static void SetTutorialsEnabled(bool isEnabled) => Tutorials.AreEnabled = isEnabled;

    /// <summary>Takes effect at the next start. Without a payment store, no offers open automatically.</summary>
    public static void SetPaymentStoreEnabled(bool isEnabled) =>
        AppSettings.SettingOverridesByName[LocalPaymentStore.PaymentStoreSettingName] = isEnabled ? "demo" : "none";

    /// <summary>Enables these features in addition to the default ones, from the next start on.</summary>
    public static void EnableGameFeatures(params string[] features) =>
        AppSettings.SettingOverridesByName[FeatureList.EnabledFeaturesSettingName] += string.Concat(
            features.Select(feature => " " + feature)
        );

    /// <summary>Lets views use the component classes of the game and the workbench.</summary>
    public static void RegisterViewClasses()
    {
        foreach (var assembly in GameBoot.GameAssemblies)
            ViewFactory.RegisterClassesForViews(assembly);
        ViewFactory.RegisterClassesForViews(typeof(HeadlessGame).Assembly);
    }

    /// <summary>Starts the game and runs it until a screen accepts input.</summary>
    public HeadlessGame Start()
    {
        FrameCompleted -= KeepFirstDailyGiftClosed;
        FrameCompleted += KeepFirstDailyGiftClosed;
        // Counts the start as input. Otherwise, the player would count as absent if the last input in the previous game was hours ago.
        Pointer.LastInputTime = Time.RealSeconds;
        GameBoot.StartGame();
        // Without local packs, downloaded ones stay active.
        if (LocalContentPackFolders.Count > 0)
            ContentPacks.ActivateLocalPackFolders(LocalContentPackFolders);
        RunUntil(() => AcceptsInput, 60, "a screen takes input");
        RecordSounds();
        return this;
    }

    private void KeepFirstDailyGiftClosed()
    {
        if (!OpensFirstDailyGift && GameRoot.Instance?.PlayerSave is { User.DailyReward.TotalProgress: 0 })
            PopupManager.AutoPopupRules.TryMarkPopupSeen(typeof(CalendarPopup));
    }

    /// <summary>Closes the game as if the player had closed the window.</summary>
    public void Close()
    {
        App.Close();
        SimulateProcessRestart();
    }

    /// <summary>Ends the game without writing anything more.</summary>
    public void SimulateCrash() => SimulateProcessRestart();

    /// <summary>Minimizes the window for some seconds. A negative number sets the clock back.</summary>
    public void MinimizeWindowFor(double seconds)
    {
        App.SetPaused(true);
        if (seconds > 0)
            Device.AdvanceVirtualTime(seconds);
        else
            ShiftClock(seconds);
        App.UpdateListenersWhilePaused();
        App.SetPaused(false);
        WaitForPossibleRestart();
    }

    /// <summary>Lets the computer sleep while the game is on screen. The game is not notified.</summary>
    public void SimulateComputerSleep(double seconds)
    {
        Device.AdvanceVirtualTime(seconds);
        App.TryNotifyListenersOfComputerSleep();
        WaitForPossibleRestart();
    }

    /// <summary>If the game has restarted because the player was absent for hours, waits until it accepts input again.</summary>
    private void WaitForPossibleRestart()
    {
        RunFrames(3);
        if (GameRoot.Instance is not { Progress.IsMainSceneStarted: true })
            RunUntil(() => AcceptsInput, 60, "a screen takes input after the return");
    }

    /// <summary>Closes the game, lets some time pass, and starts it again.</summary>
    public void Restart(double secondsLater = 0)
    {
        Close();
        ShiftClock(secondsLater);
        Start();
    }

    /// <summary>Reward animations close with a tap, all other popups with Escape.</summary>
    public void CloseTopPopup()
    {
        if (PopupName is nameof(RewardPresentationPopup) or nameof(RecurringEventUniqueRewardPopup))
            Tap("px:560,2300");
        else
            PressKey(Key.Escape);
    }

    /// <summary>Throws from now on if the input is blocked for longer than this.</summary>
    public void ThrowOnLongInputBlocks(float maxSeconds)
    {
        double lastUnblockedTime = Time.RealSeconds;
        FrameCompleted += () =>
        {
            // The time starts at 0 again after a restart of the game.
            var hasRestarted = Time.RealSeconds < lastUnblockedTime;
            if (!Pointer.IsBlocked || hasRestarted)
                lastUnblockedTime = Time.RealSeconds;
            var blockedSeconds = Time.RealSeconds - lastUnblockedTime;
            if (blockedSeconds > maxSeconds)
                throw new HeadlessGameException(
                    $"The input has been blocked for {blockedSeconds:0} s.\n{string.Join('\n', LogMessages.TakeLast(15))}\n{DescribeGameState()}"
                );
        };
    }

    /// <summary>Confirms the purchase in the dialog of the demo payment store.</summary>
    public void ConfirmPurchase()
    {
        RunUntil(() => FindVisibleNode("PaymentStoreDialog/TakeButton") != null);
        // A new button briefly ignores clicks in the place of the last click.
        do
        {
            RunFor(0.5f);
            Tap("PaymentStoreDialog/TakeButton");
        } while (Node.Root.GetComponentInChildren<PaymentStoreDialog>() is { Enabled: true });
    }

    /// <summary>Also accepts "3,4" for a cell of the board, and "11_2" for the first movable item of that kind.</summary>
    public override Vector2 GetScreenPosition(string target)
    {
        if (!char.IsDigit(target[0]))
            return base.GetScreenPosition(target);
        if (ScreenName != "board")
            throw new HeadlessGameException($"{target} is on the board, but the current screen is '{ScreenName}'");
        if (target.Split(',') is [var column, var row] && int.TryParse(column, out var x) && int.TryParse(row, out var y))
            return GetCellScreenPosition(x, y);
        var item = Board.Items.FirstOrDefault(item => item.Entity.ToString() == target && item.Entity.IsMovable());
        if (item == null)
            throw new HeadlessGameException($"There is no movable item {target} on the board");
        return Camera.WorldToScreen(item.Node.WorldPosition);
    }

    protected override void ResetProcessState()
    {
        PlatformServices.Current = new();
        RestartTransition.Current = new();
    }
}
