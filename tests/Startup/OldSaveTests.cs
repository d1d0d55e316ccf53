/*
 * Starts the game with stored saves of simulated players and checks that the progress recorded
 * with them is still there, with the present config and with doubled requirements. Other tests
 * change config files through ContentFolderCopy and check what ChangedBalanceValueFinder reports
 * once the spawners lack an item set. The last one walks through a save and its snapshot side by
 * side, looking for shared objects. Tests that change content do so before they read the save.
 */
using System.Collections;
using System.Text.RegularExpressions;
using Newtonsoft.Json.Serialization;

namespace Tests.StartupTests;

/// <summary>A simulated player created each save with an earlier version of the game.</summary>
public class OldSaveTests
{
    /// <summary>
    /// The number before the underscore in an item's name, as in "12_3", is its set.
    /// </summary>
    private const int ItemSetIdWantedByCustomers = 12,
        ReplacementItemSetId = 11;

    public static TheoryData<string> SavedGameVersions => [.. SimulatedPlayerSave.VersionsWithStoredSave];

    [Theory]
    [MemberData(nameof(SavedGameVersions))]
    public void ASaveOfAnOlderVersionKeepsThePlayersProgress(string version) => AssertProgressIsKept(SimulatedPlayerSave.Read(version));

    /// <summary>A new config doubles the points and XP that everything needs.</summary>
    [Theory]
    [MemberData(nameof(SavedGameVersions))]
    public void DoublingAllRequiredPointsAndXpKeepsThePlayersProgress(string version)
    {
        // Stays in use to the end of the method, so the game also starts with the changed files.
        using var content = new ContentFolderCopy();
        // Turns "TotalXP": 150 into "TotalXP": 300. The quote before the name keeps longer names
        // that merely end in XP unchanged.
        var needs = new Regex("\"(TotalPoint|NeededPoint|TotalXP|RequiredXP|XP)\" ?: ?(\\d+)");
        foreach (var file in Assets.ListFiles("defaults", "*.json").Concat(Assets.ListFiles("service", "*.json")))
            content.WriteFile(
                file,
                needs.Replace(Assets.ReadText(file), match => $"\"{match.Groups[1]}\": {2 * int.Parse(match.Groups[2].Value)}")
            );
        var save = SimulatedPlayerSave.Read(version);
        // Makes sure that the doubling took effect. If the pattern matched nothing, the check of
        // the progress would pass without testing a new config.
        Assert.Contains(ChangedBalanceValueFinder.FindChangesSince(save), change => change.Contains("TotalPoint"));
        AssertProgressIsKept(save);
    }

    [Theory]
    [InlineData("defaults/default_spawner_config")]
    [InlineData("service/tried/qr_spawner_config")]
    public void RemovingAnItemSetFromTheSpawnersIsReportedIfCustomersNeedIt(string spawnerConfig) =>
        Assert.Equal(
            [$"content/{spawnerConfig}.json: the first spawner no longer gives set {ItemSetIdWantedByCustomers}"],
            FindBalanceChangesAfterRemovingItemSet(spawnerConfig, replacesAllCustomers: false)
        );

    [Fact]
    public void RemovingAnItemSetFromTheSpawnersIsNotReportedIfNewCustomersReplaceThoseWhoNeedIt() =>
        Assert.Empty(FindBalanceChangesAfterRemovingItemSet("defaults/default_spawner_config", replacesAllCustomers: true));

    private static IEnumerable<string> FindBalanceChangesAfterRemovingItemSet(string spawnerConfig, bool replacesAllCustomers)
    {
        using var content = new ContentFolderCopy();
        // Quote and underscore belong to the search text, so "12_3" becomes "11_3" while "112_3"
        // stays.
        var spawners = Assets
            .ReadText("defaults/default_spawner_config.json")
            .Replace($"\"{ItemSetIdWantedByCustomers}_", $"\"{ReplacementItemSetId}_");
        // A service config holds rules, so the spawners are wrapped as the Force value of one.
        // Json.NET accepts the names without quotes.
        content.WriteFile(
            $"{spawnerConfig}.json",
            spawnerConfig.StartsWith("service") ? $"{{ Rules: [{{ Force: {spawners} }}] }}" : spawners
        );
        // The game replaces all customers if this version is higher than the saved one, which is 0.
        var resetTasksVersion = replacesAllCustomers ? 1 : 0;
        const string Tasks = "defaults/default_dynamic_board_task_config.json";
        // The text has to match exactly, without a space after the colon; otherwise no version is
        // inserted.
        content.WriteFile(
            Tasks,
            Assets.ReadText(Tasks).Replace("\"Enabled\":true", $"\"Enabled\":true,\"GlobalResetTasksVersion\":{resetTasksVersion}")
        );
        // Only the part of each message before its first comma is compared.
        return [.. ChangedBalanceValueFinder.FindChangesSince(SimulatedPlayerSave.Read("4.8.0")).Select(change => change.Split(',')[0])];
    }

    /// <summary>The game serializes a snapshot up to three seconds later.</summary>
    [Fact]
    public void ASaveSnapshotSharesNoMutableObjectWithTheSave()
    {
        using var game = SimulatedPlayerSave.Read(SimulatedPlayerSave.VersionsWithStoredSave.Last()).StartGameWithSave();
        object[] records = [game.GameRoot.PlayerSave, Installation.SavedData!, IAPController.Instance!.PurchaseLedger];
        List<string> shared = [];
        foreach (var record in records)
            Compare(record, InMemorySaveCopier.CreateCopy(record), record.GetType().Name);
        Assert.Empty(shared);

        // Goes through the original and the copy in step and notes the path of each object that
        // both contain.
        void Compare(object? part, object? copy, string path)
        {
            switch (part)
            {
                // Comes first because a string is also enumerable, and because the same string in
                // both is harmless: it cannot change.
                case null or string or ValueType:
                    return;
                // Whatever lies below a shared object is shared too, so the search stops here and
                // reports it once.
                case var _ when ReferenceEquals(part, copy):
                    shared.Add(path);
                    return;
                // Must precede the case for lists: as a list, a dictionary yields entries that are
                // value types, which Compare would pass over.
                case IDictionary map:
                    foreach (var key in map.Keys)
                        Compare(map[key], ((IDictionary)copy!)[key], $"{path}.{key}");
                    return;
                // Items are paired by position, and Zip stops at the end of the shorter list.
                case IEnumerable list:
                    foreach (var (one, other) in list.Cast<object?>().Zip(((IEnumerable)copy!).Cast<object?>()))
                        Compare(one, other, path + "[]");
                    return;
            }
            // Follows the properties that Json.NET both writes and reads. Ignored ones do not get
            // into a saved file and may be shared.
            if (JsonSerializer.CreateDefault().ContractResolver.ResolveContract(part.GetType()) is JsonObjectContract contract)
                foreach (var member in contract.Properties.Where(member => member is { Ignored: false, Readable: true, Writable: true }))
                    Compare(member.ValueProvider!.GetValue(part), member.ValueProvider.GetValue(copy!), $"{path}.{member.PropertyName}");
        }
    }

    private static void AssertProgressIsKept(SimulatedPlayerSave save)
    {
        using var game = save.StartGameWithSave();
        var progress = PlayerSummary.DescribePlayer(game);
        // Goes by the recorded lines, so a line that is new in the summary does no harm, while a
        // missing one gives null and fails.
        Assert.All(save.Standing, line => Assert.Equal(line.Value, GetProgress(line.Key, line.Value)));

        string? GetProgress(string name, string expected) =>
            name == "board" ? LeaveOutItemsOfMachines(progress[name], expected) : progress.GetValueOrDefault(name);
    }

    /// <summary>A coffee machine or a camera may fill a free cell as soon as the board opens. Restores "-" for these cells.</summary>
    private static string LeaveOutItemsOfMachines(string board, string expectedBoard) =>
        string.Join(
            ' ',
            board.Split(' ').Zip(expectedBoard.Split(' '), (item, expected) => expected == "-" && IsMadeByMachine(item) ? expected : item)
        );

    /// <summary>
    /// If "12_3 -" is expected and the board reads "12_3 51_1", the second cell counts as "-"
    /// again. The underscore keeps an item such as "510_1" out.
    /// </summary>
    private static bool IsMadeByMachine(string item) => item.StartsWith("51_") || item.StartsWith("151_");
}
