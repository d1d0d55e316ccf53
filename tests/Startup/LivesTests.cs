using System.Text.RegularExpressions;
using Tests.EngineTests;

namespace Tests.StartupTests;

/// <summary>Records that were lived in when each version came out: their players find everything as they left it.</summary>
public class LivesTests
{
    public static TheoryData<string> Versions => [.. LivedRecord.Versions];

    [Theory]
    [MemberData(nameof(Versions))]
    public void AnUpdateLeavesThePlayerWhereSheStood(string version) => AssertStanding(LivedRecord.Read(version));

    /// <summary>All that steps, levels and prizes of the way ask for has doubled since.</summary>
    [Theory]
    [MemberData(nameof(Versions))]
    public void WhatIsUnderWayKeepsItsNumbers(string version)
    {
        using var content = new ContentCopy();
        var needs = new Regex("\"(TotalPoint|NeededPoint|TotalXP|RequiredXP|XP)\" ?: ?(\\d+)");
        foreach (var file in Assets.List("defaults", "*.json").Concat(Assets.List("service", "*.json")))
            content.Write(
                file,
                needs.Replace(Assets.Text(file), match => $"\"{match.Groups[1]}\": {2 * int.Parse(match.Groups[2].Value)}")
            );
        var life = LivedRecord.Read(version);
        Assert.Contains(ChangedNumbers.Since(life), change => change.Contains("TotalPoint"));
        AssertStanding(life);
    }

    private static void AssertStanding(LivedRecord life)
    {
        using var game = life.Open();
        var standing = Standing.Of(game);
        Assert.All(life.Standing, line => Assert.Equal(line.Value, standing.GetValueOrDefault(line.Key)));
    }
}
