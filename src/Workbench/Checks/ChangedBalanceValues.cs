/*
 * Reports which integers in the content files no longer match the numbers saved with a release,
 * each with a text on the effect for players who are part-way through. ReadWatchedValues turns the
 * present values into rows of text, and FindChangesSince reads the values afresh and looks up the
 * rows in release.Numbers. Both build the key from file and member, so a new key format would
 * leave saved rows unmatched, and these are then skipped. Assets.ContentFolder is shared state
 * that FindChangesSince changes for the length of its run.
 */
using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>
/// Finds balance values that differ from the last release and affect players who are in the middle of an event, a level or a task. These
/// changes are allowed, but designers should know the effect on such players.
/// </summary>
internal static class ChangedBalanceValues
{
    /// <summary>
    /// The part of File before the last slash is the folder, the rest a file pattern. The first
    /// matching entry claims a file, so the wildcard entry must stay last. Outcome becomes the end
    /// of the reported text.
    /// </summary>
    private static readonly (string File, string[] Members, string Outcome)[] WatchedValues =
    [
        (
            "defaults/default_season_pass_config.json",
            ["TotalPoint", "BonusBankPerPhasePoint"],
            "the step under way keeps its points and prizes, the next takes the new ones"
        ),
        (
            "defaults/default_level_reward_config.json",
            ["TotalXP", "RequiredXP"],
            "the level under way keeps its gifts; up to level 5 the player keeps her share of it"
        ),
        (
            "defaults/default_dynamic_board_task_config.json",
            ["XP"],
            "the level under way keeps its XP, unless you raise the RolloutVersion of its range: then the player keeps her share"
        ),
        (
            "defaults/default_new_spawner_config.json",
            ["UnlockLevel", "ArchiveLevel"],
            "who has the new spawner keeps it, who is past its level gets it at the next start"
        ),
        ("defaults/default_endless_config.json", ["Quantity"], "whoever is on the trail keeps its prizes to its end"),
        ("defaults/default_meta_task_config.json", ["Gems", "Energy"], "a makeover that has begun pays what it promised"),
        ("defaults/default_calendar_config.json", ["RequiredDays"], "a round of chests that has begun keeps them"),
        ("tasks/plan.json", ["XP", "Coins"], "open orders of levels 1 to 5 change at the next start"),
        ("service/default/qr_daily_challenge.json", ["NeededPoint"], "the week under way stays, today's jobs change at the next start"),
        ("service/default/qr_card_collection.json", ["Quantity"], "an album that has begun pays what it promised"),
        ("service/default/*.json", ["NeededPoint", "TotalXP"], "the turn or level under way keeps its own"),
    ];

    /// <summary>Returns all watched values, one entry for each file and member.</summary>
    public static Dictionary<string, string> ReadWatchedValues() =>
        FindWatchedValues()
            .Select(table => (Row: $"{table.File} {table.Member}", Numbers: table.Numbers.Select(number => (int)number)))
            .Append((Row: SpawnedSetsKey, Numbers: TaskChecks.GetSetsOfLowestSpawners(RemoteFeatures.Spawners.ReadBuiltIn())))
            .ToDictionary(each => each.Row, each => string.Join(' ', each.Numbers));

    /// <param name="folder">A copy of <c>content/</c> to check instead.</param>
    public static List<string> FindChangesSince(SimulatedSave release, string? folder = null)
    {
        // Kept so that the shared folder can be put back at the end; without an argument the same
        // folder simply stays in use.
        var originalFolder = Assets.ContentFolder;
        Assets.ContentFolder = folder ?? originalFolder;
        // The loops below fill this list at once, so all content is read before the folder changes
        // back.
        List<string> changes = [];
        foreach (var (file, member, outcome, numbers) in FindWatchedValues())
        {
            // No saved row means an empty array, which the length test below treats as nothing to
            // compare rather than as a change.
            var oldNumbers = release.Numbers.GetValueOrDefault($"{file} {member}")?.Split(' ') ?? [];
            // The position decides which old number belongs to a new one. Saved "3 5 8" against 3,
            // 6, 9 gives two changes, and the text then names the path of the 6. Past the end of
            // the saved numbers the old value is null, so added numbers count as changed.
            var changedNumbers = numbers.Where((number, i) => oldNumbers.ElementAtOrDefault(i) != $"{number}").ToList();
            if (changedNumbers.Count > 0 && oldNumbers.Length > 0)
                changes.Add($"content/{file}: {changedNumbers.Count} x {member}, from {changedNumbers[0].Path} on: {outcome}");
        }
        // The key holds the highest GlobalResetTasksVersion. If the release saved its sets under
        // version 3 and the configs now say 4, the lookup finds nothing and the loops add no text.
        var oldSpawnedSets = release.Numbers.GetValueOrDefault(SpawnedSetsKey)?.Split(' ').Select(int.Parse) ?? [];
        // Every spawner config is held against the same saved sets. Saved sets 4 and 6 against 6
        // and 7 report only 4: a set that is new harms no open task.
        foreach (var (place, spawners) in BalanceChecks.GetConfigsOfType<BalanceSpawnerConfigModel>())
        foreach (var set in oldSpawnedSets.Except(TaskChecks.GetSetsOfLowestSpawners(spawners)))
            changes.Add(
                $"{place}: set {set} no longer comes from its first spawner, and customers who wait for it may stay for ever. "
                    + "Raise GlobalResetTasksVersion (see content/tasks/README.md), and others take their place"
            );
        // This must follow the last read of content. The changes are finished strings by now and
        // no longer depend on the folder.
        Assets.ContentFolder = originalFolder;
        return changes;
    }

    /// <summary>
    /// The key for the item sets that spawners give. It contains the version, because a higher version replaces all tasks, so that no task
    /// needs the old sets any more.
    /// </summary>
    private static string SpawnedSetsKey =>
        "sets given as of GlobalResetTasksVersion "
        + BalanceChecks.GetConfigsOfType<DynamicBoardTaskConfig>().Max(record => record.Value.GlobalResetTasksVersion);

    /// <summary>
    /// Both public methods rely on this order of entries, files and numbers. A change to it would
    /// make the numbers of an older release line up with the wrong values.
    /// </summary>
    private static IEnumerable<(string File, string Member, string Outcome, List<JToken> Numbers)> FindWatchedValues()
    {
        var seenFiles = new HashSet<string>();
        foreach (var (pattern, members, outcome) in WatchedValues)
        foreach (var file in Assets.ListFiles(Path.GetDirectoryName(pattern)!, Path.GetFileName(pattern)))
        {
            // A file claimed by an earlier entry is skipped whole, even for members that only the
            // later entry names: NeededPoint in qr_card_collection.json is not watched.
            if (!seenFiles.Add(file))
                continue;
            // The cast demands an object or array at the root, because only a container has
            // descendants to search.
            var json = (JContainer)JToken.Parse(Assets.ReadText(file));
            // The lookup ignores where a property stands: an XP deep inside a nested list joins
            // the same row as one near the root, in document order.
            var valuesByName = json.Descendants().OfType<JProperty>().ToLookup(property => property.Name, property => property.Value);
            // A member that is absent gives no entry. One that is present but never an integer
            // gives an entry with an empty list, which can hold no changes.
            foreach (var member in members.Where(valuesByName.Contains))
                yield return (file, member, outcome, [.. valuesByName[member].Where(value => value.Type == JTokenType.Integer)]);
        }
    }
}
