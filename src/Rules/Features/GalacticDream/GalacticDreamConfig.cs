namespace RibbonRoom;

public class GalacticDreamConfig : RecurringEventConfigBase
{
    public GalacticDreamExtraConfig ExtraConfig = new();
}

/// <summary>The spawners that give stars, which are the event's currency, and the chances of getting a star.</summary>
public class GalacticDreamExtraConfig
{
    [ContentReference(ContentReferenceKind.ItemSet)]
    public List<int> SpawnerList = [];
    public List<EventItemDropChance> GalacticDreamCurrencySpawnProbabilityConfigList = [];
}
