namespace RibbonRoom;

/// <summary>The look of a season, from <c>content/seasons</c>.</summary>
public sealed class SeasonTheme
{
    /// <summary>The season's own texts; what is missing there is common to all seasons.</summary>
    [ContentReference(ContentReferenceKind.TextTable)]
    public string LocalizationTableName = "";

    /// <summary>The figure above the track, with a clip "idle" and perhaps a short one, "flutter", that goes on all the time.</summary>
    [ContentReference(ContentReferenceKind.Figure)]
    public string HeaderAnimation = "";

    public Sprite ButtonIcon = null!;
    public Sprite ButtonIconSuper = null!;

    /// <summary>The badge that bears a phase's number.</summary>
    public Sprite ScoreUI = null!;

    /// <summary>What the pass is about, in one picture.</summary>
    public Sprite InfoRewardSprite = null!;

    public Sprite FreePhaseBackground = null!;
    public Sprite PaidPhaseBackground = null!;
    public Sprite BonusBankIcon = null!;
    public Sprite SeasonCoin = null!;
    public Sprite SeasonCoinSuper = null!;

    /// <summary>By a reward's chest number, with their scales.</summary>
    public List<Sprite> ChestImages = [];
    public List<float> ChestScales = [];

    public Sprite StartImage = null!;
    public Sprite EndImage = null!;
    public Sprite PhaseHeartIcon = null!;
    public Sprite TileIcon = null!;

    /// <summary>The offer in the shop and among the ways to get energy.</summary>
    public Sprite ShopBigImage = null!;

    public Color FreeTextColor;
    public Color HeaderbarColor1;
    public Color HeaderbarColor2;
    public Color MainDarkColor;
    public Color MainLightColor;
    public Color AlternateColor;
    public Color AlternateColor2;
    public Color ProgressBackgroundColor;
    public Color ProgressColor;
    public Color ProgressColorClaim;
    public Color CenterColor;
    public Color PopupBackgroundColor;
    public Color RewardBackgroundColor;
    public Color FreeItemGlowColor;
    public Color BankDescriptionColor;
    public Color BankTitleTextColor;
    public Color BankGemCountColor;
    public Color BankMaxTextColor;

    /// <summary>The pace of the first glide over the track: it takes one second at 1.</summary>
    public float InitialScrollSpeed;

    /// <summary>How strongly the tiles of the track show, out of 255.</summary>
    public int TileAlpha;

    /// <summary>Before the titles and texts of the season's reminders, in their order.</summary>
    public List<string> DayNotifTitleEmojiUnicode = [];
    public List<string> DayNotifDescEmojiUnicode = [];
}
