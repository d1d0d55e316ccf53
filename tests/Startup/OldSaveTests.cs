using System.Collections;
using System.Text.RegularExpressions;
using Newtonsoft.Json.Serialization;
using Tests.EngineTests;

namespace Tests.StartupTests;

/// <summary>Saves that were created by simulated players when each version was published.</summary>
public class OldSaveTests
{
    public static TheoryData<string> SavedGameVersions => [.. SimulatedSave.Versions];

    [Theory]
    [MemberData(nameof(SavedGameVersions))]
    public void ASaveOfAnOlderVersionKeepsThePlayersProgress(string version) => AssertProgressIsKept(SimulatedSave.Read(version));

    /// <summary>A new config doubles the points and the experience that all steps, levels and rewards need.</summary>
    [Theory]
    [MemberData(nameof(SavedGameVersions))]
    public void DoubledRequirementsDoNotAffectWhatThePlayerHasStarted(string version)
    {
        using var content = new ContentCopy();
        var needs = new Regex("\"(TotalPoint|NeededPoint|TotalXP|RequiredXP|XP)\" ?: ?(\\d+)");
        foreach (var file in Assets.ListFiles("defaults", "*.json").Concat(Assets.ListFiles("service", "*.json")))
            content.Write(
                file,
                needs.Replace(Assets.ReadText(file), match => $"\"{match.Groups[1]}\": {2 * int.Parse(match.Groups[2].Value)}")
            );
        var save = SimulatedSave.Read(version);
        // The doubled requirements differ from those with which the save was played.
        Assert.Contains(ChangedBalanceValueFinder.FindChangesSince(save), change => change.Contains("TotalPoint"));
        AssertProgressIsKept(save);
    }

    [Theory]
    [InlineData("defaults/default_spawner_config")]
    [InlineData("service/tried/qr_spawner_config")]
    public void RemovingAnItemSetThatCustomersNeedFromTheSpawnersIsReported(string spawnerConfig) =>
        Assert.Equal(
            [$"content/{spawnerConfig}.json: the first spawner no longer gives set 12"],
            FindChangesWithoutSet12(spawnerConfig, resetTasksVersion: 0)
        );

    [Fact]
    public void RemovingAnItemSetFromTheSpawnersIsNotReportedIfAllCustomersAreReplaced() =>
        Assert.Empty(FindChangesWithoutSet12("defaults/default_spawner_config", resetTasksVersion: 1));

    /// <summary>Finds the changes of a config whose spawners give items of set 11 instead of set 12, which customers of the old save need.</summary>
    /// <param name="resetTasksVersion">Raising this version replaces all customers. In the save, it is 0.</param>
    private static IEnumerable<string> FindChangesWithoutSet12(string spawnerConfig, int resetTasksVersion)
    {
        using var content = new ContentCopy();
        var spawners = Assets.ReadText("defaults/default_spawner_config.json").Replace("\"12_", "\"11_");
        content.Write($"{spawnerConfig}.json", spawnerConfig.StartsWith("service") ? $"{{ Rules: [{{ Force: {spawners} }}] }}" : spawners);
        const string Tasks = "defaults/default_dynamic_board_task_config.json";
        content.Write(
            Tasks,
            Assets.ReadText(Tasks).Replace("\"Enabled\":true", $"\"Enabled\":true,\"GlobalResetTasksVersion\":{resetTasksVersion}")
        );
        return [.. ChangedBalanceValueFinder.FindChangesSince(SimulatedSave.Read("4.8.0")).Select(change => change.Split(',')[0])];
    }

    /// <summary>A snapshot is serialized up to three seconds later, while the game goes on.</summary>
    [Fact]
    public void ASaveSnapshotSharesNoMutableObjectWithTheSave()
    {
        using var game = SimulatedSave.Read(SimulatedSave.Versions.Last()).StartGame();
        object[] records = [game.Master.BoardEntity, ConfigClient.AnalyticsSaveData!, IAPController.Instance!.PurchaseLedger];
        List<string> shared = [];
        foreach (var record in records)
            Compare(record, SaveSnapshot.CreateSnapshot(record), record.GetType().Name);
        Assert.Empty(shared);

        // Records the path of each mutable object that is part of both.
        void Compare(object? part, object? copy, string path)
        {
            switch (part)
            {
                case null or string or ValueType:
                    return;
                case var _ when ReferenceEquals(part, copy):
                    shared.Add(path);
                    return;
                case IDictionary map:
                    foreach (var key in map.Keys)
                        Compare(map[key], ((IDictionary)copy!)[key], $"{path}.{key}");
                    return;
                case IEnumerable list:
                    foreach (var (one, other) in list.Cast<object?>().Zip(((IEnumerable)copy!).Cast<object?>()))
                        Compare(one, other, path + "[]");
                    return;
            }
            if (JsonSerializer.CreateDefault().ContractResolver.ResolveContract(part.GetType()) is JsonObjectContract contract)
                foreach (var member in contract.Properties.Where(member => member is { Ignored: false, Readable: true, Writable: true }))
                    Compare(member.ValueProvider!.GetValue(part), member.ValueProvider.GetValue(copy!), $"{path}.{member.PropertyName}");
        }
    }

    private static void AssertProgressIsKept(SimulatedSave save)
    {
        using var game = save.StartGame();
        var progress = PlayerSummary.Create(game);
        Assert.All(save.Standing, line => Assert.Equal(line.Value, progress.GetValueOrDefault(line.Key)));
    }
}
