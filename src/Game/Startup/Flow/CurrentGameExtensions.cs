namespace RibbonRoom;

/// <summary>The parts of the running game that many screens and features use, but no rules.</summary>
internal static class CurrentGameExtensions
{
    extension(CurrentGame)
    {
        /// <summary>The handlers of all features. Null until the splash scene starts.</summary>
        public static FeatureManager? Features => GameRoot.Instance?.FeatureManager;

        /// <summary>Values that last until the player leaves, even if the game restarts in between.</summary>
        public static ProgramSession ProgramSession => RestartTransition.Current.ProgramSession;

        /// <summary>Built-in settings that designers change.</summary>
        public static GameConfig GameConfig => GameRoot.Instance.GameConfig;

        public static EnergyRefill EnergyRefill => GameRoot.Instance.EnergyRefill;

        /// <summary>The amounts that the currency counters show.</summary>
        public static CurrencyCounters? CurrencyCounters => GameRoot.Instance?.CurrencyCounters;

        public static RewardFlights RewardFlights => GameRoot.Instance.RewardFlights;

        public static PendingLevelUpRewards PendingLevelUpRewards => GameRoot.Instance.PendingLevelUpRewards;

        /// <summary>Shows short messages beside what the player has touched.</summary>
        public static WarningTextPresenter WarningTexts => GameRoot.Instance.CrossSceneViewPool.WarningTextPresenter;

        public static ContentDownloader ContentDownloader => GameRoot.Instance.ContentDownloader;

        public static SoundController? SoundController => GameRoot.Instance?.SoundController;

        /// <summary>The board of the loaded scene. Null on the splash screens, and until the board knows which data it shows.</summary>
        public static BoardController? ShownBoard =>
            BoardSceneController.Instance?.BoardController is { Session: not null } board ? board : null;

        /// <summary>The save of the event whose board is loaded. Null on the main board and on the splash screens.</summary>
        public static BoardWeekEntity? ShownEventRun => CurrentGame.ShownBoard?.EventEntity;

        /// <summary>The customers and icons above the board. Null on the splash screens.</summary>
        public static TaskStripController? TaskStrip =>
            CurrentGame.ShownBoard == null ? null : BoardSceneController.Instance!.BoardScreenView.TaskStrip;

        /// <summary>True if the player sees the board, and not the home screen.</summary>
        public static bool IsBoardShown => BoardSceneController.Instance?.CameraController?.IsBoardCameraActive() == true;

        /// <summary>Null on the splash screens.</summary>
        public static LevelUpController? LevelUpController => BoardSceneController.Instance?.LevelUpController;

        /// <summary>Null on event boards and on the splash screens.</summary>
        public static HomeUIController? HomeUI => BoardSceneController.Instance?.HomeScreenService?.HomeUIController;
    }
}
