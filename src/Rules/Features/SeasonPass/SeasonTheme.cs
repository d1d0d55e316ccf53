namespace RibbonRoom;

/// <summary>The theme of a season, from <c>content/seasons</c>.</summary>
public sealed class SeasonTheme
{
    /// <summary>The table with the season's own texts. Missing texts come from the common table.</summary>
    [ContentReference(ContentReferenceKind.TextTable)]
    public string LocalizationTableName = "";

    /// <summary>
    /// The figure above the track. It needs the clip "idle", and can have a second one, "flutter", which plays at the same time.
    /// </summary>
    [ContentReference(ContentReferenceKind.Figure)]
    public string HeaderAnimation = "";

    public Sprite ButtonIcon = null!;
    public Sprite ButtonIconSuper = null!;

    /// <summary>The background of a phase's number.</summary>
    public Sprite ScoreUI = null!;

    /// <summary>The picture that represents the pass.</summary>
    public Sprite InfoRewardSprite = null!;

    public Sprite FreePhaseBackground = null!;
    public Sprite PaidPhaseBackground = null!;
    public Sprite BonusBankIcon = null!;
    public Sprite SeasonCoin = null!;
    public Sprite SeasonCoinSuper = null!;

    /// <summary>The sprites of chests and their scales, by the reward's chest index.</summary>
    public List<Sprite> ChestImages = [];
    public List<float> ChestScales = [];

    public Sprite StartImage = null!;
    public Sprite EndImage = null!;
    public Sprite PhaseHeartIcon = null!;
    public Sprite TileIcon = null!;

    /// <summary>The picture of the pass in the shop.</summary>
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

    /// <summary>The speed at which the track of a new season scrolls to its start. At 1, this takes one second.</summary>
    public float InitialScrollSpeed;

    /// <summary>The opacity of the track's background tiles, from 0 to 255.</summary>
    public int TileAlpha;

    /// <summary>Emojis before the titles and texts of the season's notifications.</summary>
    public List<string> DayNotifTitleEmojiUnicode = [];
    public List<string> DayNotifDescEmojiUnicode = [];
}
