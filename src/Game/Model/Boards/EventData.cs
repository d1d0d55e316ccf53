namespace RibbonRoom;

/// <summary>The look of one board week outside its board. Schedule and energy are those of its configuration.</summary>
public class EventData
{
    /// <summary>The round picture of the home icon, where no figure moves in it.</summary>
    public Sprite? Emblem;

    /// <summary>The figure in the home icon, and the clip that it plays over and over.</summary>
    [ContentReference(ContentReferenceKind.Figure)]
    public string? IconAnimation;
    public string MetaIconAnimName = "";

    public Sprite? EventPoint;
    public Sprite? EnergyImage;

    // The event's popups, which wear its dress at home, too.
    public Sprite? HeaderImage,
        PopupBorderImage,
        PopupOfferBorderImage,
        PopupBackgroundImage,
        PopupGrandPrizeBackgroundImage,
        DescriptionBackground,
        ClockBackground;
    public Color PopupTitleColor = Color.White;

    // The curtain on the way to the board and back: two halves, and what holds them together.
    public Sprite? CurtainLeft,
        CurtainRight,
        CurtainCharBackground,
        CurtainChar;

    // Letters, each a style of content/views/styles.xml.
    [ContentReference(ContentReferenceKind.Style)]
    public string? TitleFontMaterial,
        DescriptionFontMaterial,
        DescriptionTitleFontMaterial,
        InfoPopupTitleFontMaterial,
        BoardItemInfoFontMaterial,
        GrassFontMaterial,
        CurrencyFontMaterial,
        ProgressDescFontMaterial,
        GameplayProgressStarFontMaterial,
        ProgressGrandPrizeStarFontMaterial,
        ProgressLockedStarFontMaterial,
        ProgressUnLockedStarFontMaterial,
        ItemTreeTitleFontMaterial;

    /// <summary>For the explanation: a spawner, two equal items and what they become, and an item that a task wants.</summary>
    public List<Sprite> InfoPictures = [];

    /// <summary>How the event's board is dressed.</summary>
    [JsonIgnore]
    public BoardConfigurableUIData? BoardSkin { get; set; }

    [JsonIgnore]
    public int Index { get; set; }

    public string EventTag => BoardWeekHandler.GetEventTag(Index);

    /// <summary>A turn keeps the energy that it began with, whatever the configuration says by now.</summary>
    public bool UseDefaultEnergies => CurrentGame.Player?.GetEventEntity(Index)?.UseDefaultEnergy ?? Config?.UseDefaultEnergies ?? false;

    public int MaxUserEnergy => Config?.MaxUserEnergy ?? 100;
    public LevelData? Levels => Config?.Levels;
    public List<BoardPositionData>? InitialPositionData => Config?.InitialPositionData;

    private EventBoardConfigItem? Config => CurrentGame.Features?.BoardWeekHandler.FindWeek(Index);

    public long GetEnergyRefillIntervalMs() => Config?.GetEnergyRefillIntervalMs() ?? 120_000;

    public string GetText(string key) => Localizer.Instance.GetLocalizedFromBoardEventTable(Index, key);
}

/// <summary>The board of a board week.</summary>
public class BoardWeekBoardData : BoardData
{
    /// <summary>The event's energy where it is for sale.</summary>
    public Sprite? EnergyPopupEnergy;

    /// <summary>How far the jelly sits from the middle of its cell, in cells upwards.</summary>
    public float LockItemExtraOffset;

    public override Sprite? EnergyShopSprite => EnergyPopupEnergy ?? base.EnergyShopSprite;
}
