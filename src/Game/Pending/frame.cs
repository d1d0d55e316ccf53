namespace VevazAzovaz.Shop { public partial class IAPController; }
namespace VevazAzovaz.Screens
{
    public partial class UserXPController;
    public partial class CameraController;
    public partial class MetaContextService;
    public partial class GameplayContextService;
    public partial class GameplayScaledCanvasView;
    public partial class GameplayNonScaledCanvasView;
}
namespace VevazAzovaz.Localization
{
    public sealed partial class Localizer
    {
        private static string RetrieveVariantEntryIfExists(string key) => key;
        public string GetLocalizedBoardItemSting(BoardItemData? item) => "";
        public string GetLocalizedBoardItemSetSting(BoardItemData item) => "";
        public string GetLocalizedWarningDrag(int setID) => "";
    }
}
namespace VevazAzovaz.Sdk
{
    public sealed partial class SDKController
    {
        public bool IsTester() => false;
        public long GetLastServerTime() => DateUtils.CurrentMillisecond();
    }
}
namespace VevazAzovaz.Startup
{
    public sealed partial class ScreenNavigator
    {
        public void OpenMetaScreen(bool inScreenTransition) { }
        public void OpenMetaScreen(bool inScreenTransition, bool levelUp, bool isAppOpen, bool fromMetaTask) { }
        public void OpenGameplayScreen(bool inScreenTransition, bool appOpen, bool isEvent) { }
    }
    public sealed partial class SceneController
    {
        public BoardController BoardController => null!;
        public CameraController CameraController => null!;
        public MetaContextService? MetaContextService => null;
        public GameplayContextService GameplayContextService => null!;
        public GameplayScaledCanvasView GameplayScaledCanvasView => null!;
        public GameplayNonScaledCanvasView GameplayNonScaledCanvasView => null!;
        public MasterPopupService MasterPopupService => null!;
        public PopupScreenParent PopupScreenParent => null!;
        public ScreenNavigator ScreenNavigator => null!;
    }
    public sealed partial class MasterController
    {
        public MasterFeatureHandler MasterFeatureHandler => null!;
        public ActiveSeason ActiveSeason => null!;
        public CommonFactoryService CommonFactoryService => null!;
        public MasterAnimationController MasterAnimationController => null!;
        public TopCollectableController TopCollectableController => null!;
        public IAPController IAPController => null!;
        public MasterPopupService PopupService => null!;
        public UserXPController UserXPController => null!;
        public bool IsAdsOpened { get; set; }
        public bool IsRewardedAds { get; set; }
        public bool IsBoardUpdateLocked { get; set; }
        public bool UnlimitedEnergyCountdownPaused { get; set; }
        public long CurrentBoardUpdateStepMs { get; set; }
        public void SetUnlimitedEnergyCountDownPaused(bool isPause, bool checkAnimating) { }
        public void SetBoardEntity(BoardEntity? entity) => _boardEntity = entity;
        public bool IsLoadingScreensActive() => false;
        public bool IsAnimating() => false;
        public BoardItemData? GetBoardItemData(int set, int level) => null;
    }
}
