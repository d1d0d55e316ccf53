/*
 * Publishes a changed makeover table while a player is partway through and checks what she is
 * paid. Each row of the table holds the functions that bring her to the middle, build the new
 * numbers and play on, and the expected payment as text. The test runs them in that order, reopens
 * the game after publishing, and compares what she owns with a count taken before. A second
 * reopening must then leave everything unchanged.
 */
using Newtonsoft.Json.Linq;
using Tests.RewardsTests;

namespace Tests.StartupTests;

/// <summary>The owner publishes other numbers while a player is in the middle: she plays to the end, and is paid what she was promised.</summary>
public sealed class OtherNumbersTests : IDisposable
{
    /// <summary>
    /// The theory passes only the row's name, and the test looks the row up here. The steps are
    /// functions because they use the live game, which exists only while the test runs. In the
    /// second row she has already finished step 9 when the table shrinks to nine steps, so nothing
    /// is left to play.
    /// </summary>
    private static readonly Dictionary<string, Change> Table = new()
    {
        ["a makeover loses its last step"] = new(RemoteFeatures.MetaTasks)
        {
            Begin = _ => MakeOver(upTo: 5),
            Numbers = () => MakeoversOf(steps: 9),
            PlayOn = _ => MakeOver(upTo: 9, isLast: true),
            Paid = "Collectable 61_1: 40, Collectable 62_1: 9",
        },
        ["a makeover loses the only step that was left"] = new(RemoteFeatures.MetaTasks)
        {
            Begin = _ => MakeOver(upTo: 9),
            Numbers = () => MakeoversOf(steps: 9),
            Paid = "Collectable 61_1: 25, Collectable 62_1: 8",
        },
    };

    private readonly PlayedGame _game = new(developer: true);

    public static TheoryData<string> Changes => [.. Table.Keys];

    public void Dispose() => _game.Dispose();

    [Theory]
    [MemberData(nameof(Changes))]
    public void SheGoesOnAndGetsWhatWasPromised(string name)
    {
        var change = Table[name];
        _game.OpenServices();
        _game.ReturnAt(12);
        _game.ComeHomeTo(() => false);
        change.Begin(_game);
        EventBusRaiser.SaveBoard();
        // Counted after the first steps, so their rewards do not appear in the payment.
        var before = PlayersOwn.Count(_game.User);

        _game.Services!.Publish(change.Feature.Key, change.Numbers());
        _game.Reopen(60);
        _game.ListenFor(() => false);
        _game.ComeHomeTo(() => false);
        change.PlayOn(_game);
        // What steps cost is no matter here.
        var paid = _game.User.Since(before).Where(own => own.Key != "Collectable 63_1");
        // Names, amounts and order must all match the text of the row.
        Assert.Equal(change.Paid, string.Join(", ", paid.Select(own => $"{own.Key}: {own.Value}")));

        // Once.
        before = PlayersOwn.Count(_game.User);
        // With a fresh count taken just before, a payment repeated on reopening would show as a
        // difference.
        _game.Reopen(60);
        _game.ListenFor(() => false);
        Assert.Equal(before, PlayersOwn.Count(_game.User));
    }

    /// <summary>
    /// Continues after the highest completed step: after a call up to 5, a call up to 9 settles
    /// steps 6 to 9. If that step is already reached, the loop does nothing.
    /// </summary>
    private static void MakeOver(int upTo, bool isLast = false)
    {
        Live.Player!.User.Coin = 9999;
        Live.Player.Meta.WaitingNewCharacter = isLast;
        for (var number = Live.Player.Meta.GetMaxCompletedMetaTaskNoOfLevel() + 1; number <= upTo; number++)
            Live.Home!.CharacterStageController.Settle(Live.MainBoard.MetaData.GetMetaTaskItem(1, number)!, 0);
    }

    /// <summary>
    /// Copies the live configuration and removes each step whose number is above the limit, so all
    /// other values stay as they are.
    /// </summary>
    private static JObject MakeoversOf(int steps)
    {
        var table = JObject.FromObject(Live.Balance.BalanceMetaTaskConfig);
        // The path finds steps at any depth. The matches are collected in a list first, because
        // removing a step changes the tree that is being searched.
        foreach (var step in table.SelectTokens("$..[?(@.TaskNo)]").Where(step => (int)step["TaskNo"]! > steps).ToList())
            step.Remove();
        return new() { ["CompressedString"] = JsonUtils.Compress($"{table}") };
    }

    private sealed record Change(RemoteFeature Feature)
    {
        /// <summary>Leads her into the middle.</summary>
        public required Action<PlayedGame> Begin { get; init; }

        public required Func<JObject> Numbers { get; init; }

        /// <summary>
        /// Does nothing unless a row sets it.
        /// </summary>
        public Action<PlayedGame> PlayOn { get; init; } = _ => { };

        public required string Paid { get; init; }
    }
}
