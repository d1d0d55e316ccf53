/*
 * Compares integers in the content files with the numbers of an earlier snapshot, and tells what
 * each change means for players with something under way. CreateValueSnapshot and FindChangesSince
 * both read through FindValuesAffectingActivePlayers, so that row keys and the order of numbers
 * agree. A row holds its numbers as text with spaces between them, and they are compared by
 * position. Item sets given by spawners have a row of their own, where only membership counts.
 * FindChangesSince switches the shared Assets.ContentFolder while it works, so its reading must
 * end before the folder is put back.
 */
using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>
/// Finds balance values that differ from the last release and affect players who are in the middle of an event, a level or a task. These
/// changes are listed, but are not errors.
/// </summary>
internal static class ChangedBalanceValueFinder
{
    private static readonly (string File, string[] Members, string Outcome)[] ValuesAffectingActivePlayers =
    [
        (
            "defaults/default_season_pass_config.json",
            ["TotalPoint", "BonusBankPerPhasePoint"],
            "players keep the old points and rewards in their current phase, and get the new ones from the next phase on"
        ),
        (
            "defaults/default_level_reward_config.json",
            ["TotalXP", "RequiredXP"],
            "players keep the old rewards in their current level; up to level 5 their progress is converted"
        ),
        (
            "defaults/default_dynamic_board_task_config.json",
            ["XP"],
            "players keep the old XP in their current level. If you raise the RolloutVersion of its range, their progress is converted instead"
        ),
        (
            "defaults/default_new_spawner_config.json",
            ["UnlockLevel", "ArchiveLevel"],
            "players who have the new spawner keep it; players above its level get it at the next start"
        ),
        ("defaults/default_endless_config.json", ["Quantity"], "players who have started the trail keep its old rewards until its end"),
        ("defaults/default_meta_task_config.json", ["Gems", "Energy"], "a makeover that a player has started gives the old rewards"),
        ("defaults/default_calendar_config.json", ["RequiredDays"], "players keep the old days in their current round of chests"),
        ("tasks/plan.json", ["XP", "Coins"], "open tasks of levels 1 to 5 change at the next start"),
        (
            "service/default/qr_daily_challenge.json",
            ["NeededPoint"],
            "the current week does not change, but today's tasks change at the next start"
        ),
        ("service/default/qr_card_collection.json", ["Quantity"], "an album that a player has started gives the old rewards"),
        ("service/default/*.json", ["NeededPoint", "TotalXP"], "players keep the old values in their current event or level"),
    ];

    /// <summary>
    /// Returns the current values, one entry for each file and member. Later versions compare them with their own values in
    /// <see cref="FindChangesSince"/>.
    /// </summary>
    public static Dictionary<string, string> CreateValueSnapshot() =>
        FindValuesAffectingActivePlayers()
            .Select(table => (Row: $"{table.File} {table.Member}", Numbers: table.Numbers.Select(number => (int)number)))
            .Append(
                (
                    Row: SnapshotKeyOfSpawnedItemSets,
                    Numbers: TaskChecks.GetSetIdsSpawnedForNewPlayers(RemoteFeatures.Spawners.ReadBuiltInValue())
                )
            )
            .ToDictionary(each => each.Row, each => string.Join(' ', each.Numbers));

    /// <param name="folder">A copy of <c>content/</c> to check; null for the project's own folder.</param>
    public static List<string> FindChangesSince(SimulatedPlayerSave releaseSave, string? folder = null)
    {
        var originalFolder = Assets.ContentFolder;
        Assets.ContentFolder = folder ?? originalFolder;
        // The spreads run both iterators to their end while the folder is switched. If they were
        // returned unread, they would read the original folder later.
        List<string> changes = [.. FindChangedValues(releaseSave), .. FindItemSetsNoLongerSpawned(releaseSave)];
        Assets.ContentFolder = originalFolder;
        return changes;
    }

    private static IEnumerable<string> FindChangedValues(SimulatedPlayerSave releaseSave)
    {
        foreach (var (file, member, outcome, numbers) in FindValuesAffectingActivePlayers())
        {
            // A row that the snapshot lacks gives an empty array, and the length test below then
            // reports nothing. A new file or member is therefore not a change.
            var oldNumbers = releaseSave.Numbers.GetValueOrDefault($"{file} {member}")?.Split(' ') ?? [];
            // Numbers are compared as text at the same position. Old "10 20 30" against 10, 25, 30
            // gives one change; with a new 5 in front, all four differ, because each number has
            // moved and the last has no old partner, which yields null.
            var changedNumbers = numbers.Where((number, i) => oldNumbers.ElementAtOrDefault(i) != $"{number}").ToList();
            // One text covers all changes of a member in a file. Path is the JSON path of the
            // first changed number, so that a designer can find it.
            if (changedNumbers.Count > 0 && oldNumbers.Length > 0)
                yield return $"content/{file}: {changedNumbers.Count} changes of {member}, first at {changedNumbers[0].Path}: {outcome}";
        }
    }

    private static IEnumerable<string> FindItemSetsNoLongerSpawned(SimulatedPlayerSave releaseSave)
    {
        // The numbers are parsed because Except compares them with integer set IDs. A missing row
        // gives no sets, and so no texts.
        var oldSpawnedSets = releaseSave.Numbers.GetValueOrDefault(SnapshotKeyOfSpawnedItemSets)?.Split(' ').Select(int.Parse) ?? [];
        // Only lost sets count: old sets 1 2 3 against 2 3 4 report set 1 and ignore the new set
        // 4. Each config is compared by itself, so a set can be reported once for each place.
        foreach (var (place, spawners) in BalanceChecks.GetConfigsOfType<SpawnersConfig>())
        foreach (var set in oldSpawnedSets.Except(TaskChecks.GetSetIdsSpawnedForNewPlayers(spawners)))
            yield return $"{place}: the first spawner no longer gives set {set}, so players may never complete open tasks that ask for it. "
                + "To replace these tasks, raise GlobalResetTasksVersion (see content/tasks/README.md)";
    }

    /// <summary>
    /// The key contains GlobalResetTasksVersion: if this version has increased, all tasks are replaced, so the old item sets are not
    /// compared.
    /// </summary>
    private static string SnapshotKeyOfSpawnedItemSets =>
        "sets given as of GlobalResetTasksVersion "
        + BalanceChecks.GetConfigsOfType<GeneratedTaskConfig>().Max(record => record.Value.GlobalResetTasksVersion);

    /// <summary>
    /// Yields one entry for each file and member found in it, with the numbers in document order.
    /// Files are read only as the caller advances, from the content folder set at that moment.
    /// </summary>
    private static IEnumerable<(string File, string Member, string Outcome, List<JToken> Numbers)> FindValuesAffectingActivePlayers()
    {
        var seenFiles = new HashSet<string>();
        foreach (var (pattern, members, outcome) in ValuesAffectingActivePlayers)
        foreach (var file in Assets.ListFiles(Path.GetDirectoryName(pattern)!, Path.GetFileName(pattern)))
        {
            // Add returns false for a path seen before. So qr_card_collection.json is read for
            // Quantity by its own entry, and the wildcard entry skips it.
            var hasEarlierEntry = !seenFiles.Add(file);
            if (hasEarlierEntry)
                continue;
            // The root must be an object or an array, as Descendants needs a container; a bare
            // number would fail at the cast.
            var json = (JContainer)JToken.Parse(Assets.ReadText(file));
            // Properties of the same name are gathered from every depth, and the lookup keeps
            // their document order, on which the comparison by position rests.
            var valuesByName = json.Descendants().OfType<JProperty>().ToLookup(property => property.Name, property => property.Value);
            // Members that the file lacks are left out without an error. Of the others only
            // integers are kept, so fractions, nulls and nested objects take up no position.
            foreach (var member in members.Where(valuesByName.Contains))
                yield return (file, member, outcome, [.. valuesByName[member].Where(value => value.Type == JTokenType.Integer)]);
        }
    }
}
