namespace RibbonRoom;

/// <summary>General settings of the game, from <c>content/startup/game.json</c>.</summary>
public sealed partial class GameConfig
{
    [ContentReference(ContentReferenceKind.Picture)]
    public string DefaultStudioBackground = "";
    public float MetaCharacterScale = 1;
    public List<CameraController.MakeoverCameraSettings> CameraTypes = [];
    public MailData MailData = new();

    /// <summary>
    /// The level of the first character that is not built into the game. This character and all later ones come in content packs.
    /// </summary>
    public int FirstMetaContentLevel;
    public List<int> DailyInterstitialTriggersForSpecialOfferPopup = [];

    /// <summary>
    /// After watching an ad clip for this many seconds, the player gets the reward even if the ad network does not confirm it.
    /// </summary>
    public int RewardedAdTime;
    public AdUnits AdUnits = new();
    public int RevealLikeIncreaseDurationSeconds;
    public SplashSceneData SplashSceneData = new();

    public TaskRewardBurstOptions TaskCoinAnimationParameters = new();
    public TaskRewardBurstOptions TaskGemAnimationParameters = new();
    public TaskRewardBurstOptions TaskXPAnimationParameters = new();
    public TaskRewardBurstOptions TaskSeasonPointAnimationParameters = new();
    public TaskRewardBurstOptions TaskRecurringEventPointAnimationParameters = new();
    public TaskRewardBurstOptions TaskBoardEventPointAnimationParameters = new();
    public TaskRewardBurstOptions TaskExtraRewardItemAnimationParameters = new();

    public float BoardTaskXPUpdateDelay;
    public float BoardTaskGoalScaler = 1;

    [ContentReference(ContentReferenceKind.Picture)]
    public string MaxLevelBadgeSprite = "";

    [ContentReference(ContentReferenceKind.Picture)]
    public string GreenTickSprite = "";

    [ContentReference(ContentReferenceKind.Picture)]
    public string BlueTickSprite = "";

    public static GameConfig Load() => Assets.ReadJson<GameConfig>("startup/game.json");
}

/// <summary>The parts of a mail to support that are the same in all languages.</summary>
public sealed class MailData
{
    public string SubjectSupport = "";

    public string Email => AppSettings.Get("SupportEmail");
}
