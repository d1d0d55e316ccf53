namespace Workbench;

/// <summary>Checks that stars can be found, and that the map has space for every station.</summary>
internal static class GalacticDreamChecks
{
    [ContentCheck]
    internal static IEnumerable<string> FindGalacticDreamErrors()
    {
        var sky = RecurringEventContentReader.LoadContent<GalacticDreamContent>(FeatureIDs.GalacticDream, "")!;
        return ContentCheckRunner.FindErrorsInEachConfigProfile<GalacticDreamConfig>("galactic_dream_config", config =>
            FindStationsWithoutSpaceOnMap(sky, config.MainConfig.Rewards.Count)
                .Concat(FindDropChanceErrors(config.ExtraConfig.GalacticDreamCurrencySpawnProbabilityConfigList))
                .Concat(FindSpawnersThatCannotDropStars(config.ExtraConfig.SpawnerList))
        );
    }

    internal static IEnumerable<string> FindStationsWithoutSpaceOnMap(GalacticDreamContent mapContent, int stationCount)
    {
        var stationsPerMiddlePiece = mapContent.StationMid.Stations;
        var stationsInMiddle = stationCount - mapContent.StationBottom.Stations - mapContent.StationTop.Stations;
        var fits =
            stationsInMiddle == 0 || (stationsInMiddle > 0 && stationsPerMiddlePiece > 0 && stationsInMiddle % stationsPerMiddlePiece == 0);
        if (!fits)
            yield return $"the event has {stationCount} rewards, but the map has no room for exactly that many stations: the bottom has {mapContent.StationBottom.Stations}, the top {mapContent.StationTop.Stations}, and each middle piece {stationsPerMiddlePiece}";
    }

    /// <summary>The table must have a row for each tap, and the last row must always give a star.</summary>
    internal static IEnumerable<string> FindDropChanceErrors(List<EventItemDropChance> dropChances)
    {
        if (dropChances.Count == 0 || dropChances[^1].Probability < 1)
            yield return "the last row of the chances for a star must have a Probability of 1";
        foreach (var (row, next) in dropChances.Zip(dropChances.Skip(1)))
            if (next.EnergyConsumeAmount != row.EnergyConsumeAmount + 1)
                yield return $"the chances for a star need a row with EnergyConsumeAmount {row.EnergyConsumeAmount + 1}";
    }

    /// <summary>Finds spawners whose items can never drop a star. Each tap that should drop a star would then cost no energy.</summary>
    private static IEnumerable<string> FindSpawnersThatCannotDropStars(List<int> spawnerSetIds) =>
        from set in spawnerSetIds
        where
            !(CurrentGame.MainBoardData.FindItems(set) ?? []).Exists(item =>
                item is RechargingSpawnerBoardItem or PerishableSpawnerBoardItem or (ChestBoardItem and not PlayerLevelBasedChestBoardItem)
            )
        select $"SpawnerList contains set {set}, but none of its items can drop a star";
}
