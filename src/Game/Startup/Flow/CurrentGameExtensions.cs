namespace RibbonRoom;

/// <summary>The parts of the running game that only screens and features use.</summary>
internal static class CurrentGameExtensions
{
    extension(CurrentGame)
    {
        public static FeatureManager? Features => GameRoot.Instance?.FeatureManager;

        public static ProgramSession ProgramSession => RestartTransition.ProgramSession;

        public static GameConfig GameConfig => GameRoot.Instance.GameConfig;

        public static EnergyRefill EnergyRefill => GameRoot.Instance.EnergyRefill;

        public static RewardFlights RewardFlights => GameRoot.Instance.RewardFlights;

        public static WarningTextPresenter WarningTexts => GameRoot.Instance.CrossSceneViewPool.WarningTextPresenter;

        public static ContentDownloader ContentDownloader => GameRoot.Instance.ContentDownloader;

        public static SoundController? SoundController => GameRoot.Instance?.SoundController;

        /// <summary>The board of the loaded scene. Null on the splash screens, and until the board knows which data it shows.</summary>
        public static BoardController? ShownBoard =>
            BoardSceneController.Instance?.BoardController is { Session: not null } board ? board : null;

        /// <summary>True if the player sees the board, and not the home screen.</summary>
        public static bool IsBoardShown => BoardSceneController.Instance?.CameraController?.IsBoardCameraActive() == true;

        /// <summary>Null on the splash screens.</summary>
        public static LevelUpController? LevelUpController => BoardSceneController.Instance?.LevelUpController;

        public static HomeUIController? HomeUI => BoardSceneController.Instance?.HomeScreenService?.HomeUIController;
    }
}
