namespace Workbench;

/// <summary>A run of an event, a season, an album or an offer, in UTC milliseconds.</summary>
/// <param name="Kind">One of the constants below, such as <see cref="KindForRecurringEvents"/>.</param>
internal sealed record UpcomingEventRun(string Kind, string ID, long StartMs, long EndMs)
{
    public const string KindForRecurringEvents = "event",
        KindForBoardWeeks = "board week",
        KindForOffers = "offer",
        KindForSeasons = "season",
        KindForAlbums = "album",
        KindForTreasureTrails = "trail";

    /// <summary>The name that players see.</summary>
    public string Name { get; private init; } = "";

    public string? RemarkForDesigners { get; init; }

    /// <summary>True if the game does not show the planned run, or shows it for too short a time.</summary>
    public bool IsNeverShownOrShownTooBriefly { get; init; }

    public bool IsSameEvent(UpcomingEventRun other) => (Kind, ID) == (other.Kind, other.ID);

    /// <summary>
    /// Adds the name that players see. This needs a running game, because the title of an offer can be in the delivered configuration.
    /// </summary>
    public UpcomingEventRun WithLocalizedName()
    {
        var name = FindConfiguredOfferTitle() ?? GetNameFromTextTable();
        return this with { Name = name == "" ? ID : name };
    }

    private string? FindConfiguredOfferTitle()
    {
        if (Kind != KindForOffers)
            return null;
        var offers = SpecialOfferHandler.Current?.Schedule.Offers.SpecialOffers;
        return offers?.Find(offer => offer.OfferID == ID)?.Title?.GetTextInCurrentLanguage();
    }

    private string GetNameFromTextTable()
    {
        var (table, key) = Kind switch
        {
            KindForRecurringEvents => (Localizer.GetRecurringEventTextTableName(int.Parse(ID)), "key_main_popup_title"),
            KindForBoardWeeks => (Localizer.GetBoardWeekTextTableName(int.Parse(ID)), "key_event_name"),
            KindForSeasons => (SeasonThemeLoader.ReadTheme(ID)?.LocalizationTableName, "season_pass_season_title"),
            KindForAlbums => (CardAlbumContent.FindByContentLabel(ID)?.TextTable, "key_main_popup_title"),
            KindForTreasureTrails => (Localizer.GetDefaultTextTableName(), $"key_{ID}_title"),
            _ => (Localizer.GetDefaultTextTableName(), $"key_offer_{ID}"),
        };
        return Localizer.Instance.GetLocalizedStringOrEmpty(table ?? "", key);
    }

    public override string ToString()
    {
        var end = EndMs == 0 ? "never" : FormatTime(EndMs);
        var remark = RemarkForDesigners == null ? "" : $": {RemarkForDesigners}";
        return $"{FormatTime(StartMs)}  {end, -20}  {Name, -20}  {Kind} {ID}{remark}";
    }

    private static string FormatTime(long time) => $"{DateTime.UnixEpoch.AddMilliseconds(time):ddd yyyy-MM-dd HH:mm}";
}
