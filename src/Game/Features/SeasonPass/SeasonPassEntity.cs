namespace VevazAzovaz.TimedFeatures;

/// <summary>The seasons that the player has met, in the order in which she met them.</summary>
public class SeasonPassEntity
{
    public List<SeasonPassItemEntity> Seasons = [];
    public bool IsSeasonPassScrollableSeen;

    public SeasonPassEntity() { }

    public SeasonPassEntity(bool init) { }

    public SeasonPassItemEntity AddSeason(VeskModelSeasonPassItem item)
    {
        if (GetSeason(item.ID) is { } known)
            return known;
        var season = new SeasonPassItemEntity(item.ID);
        Seasons.Add(season);
        return season;
    }

    public SeasonPassItemEntity? GetSeason(int id) => Seasons.Find(season => season.ID == id);
}
