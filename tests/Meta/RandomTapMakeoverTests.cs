/*
 * Plays the game with random taps from near the end of the first makeover and checks that the
 * player reaches the third character within fifteen minutes of game time. Each turn makes one
 * random move and then runs a few frames, so taps also land in the middle of animations and
 * transitions. One seeded generator supplies both the moves and the pauses, so adding or
 * reordering a draw changes the whole run after it.
 */
namespace Tests.MetaTests;

public class RandomTapMakeoverTests : MakeoverTestBase
{
    private static readonly string[] TappableButtonsAndPositions =
    [
        "TaskButton",
        "PayButton",
        "ContinueButton",
        "UnlockButton",
        "Option1",
        "ApplyOptionButton",
        "EditCharacterIcon",
        "BackButton",
        "px:560,1500",
        "px:560,2200",
    ];

    [Fact]
    public void APlayerWhoTapsAtRandomCanFinishTwoMakeovers()
    {
        const int CharacterAfterTwoMakeovers = 3,
            EnoughCoins = 100_000;
        var random = new Random(1);
        // The first makeover begins near its end to save time.
        StartMakeoverAtTask(characterLevel: 1, completedTaskCount: 7, coins: EnoughCoins);
        Game.ThrowOnLongInputBlocks(12);
        const double QuarterOfAnHour = 15 * 60;
        double end = Time.GameSeconds + QuarterOfAnHour;
        while (Time.GameSeconds < end && MakeoverSave.MetaLevel < CharacterAfterTwoMakeovers)
        {
            TapAtRandomOrPressEscape();
            // The upper bound is exclusive: 1 to 11 frames of 0.05 seconds, so at most 0.55
            // seconds between moves.
            Game.RunFrames(random.Next(1, 12), 0.05f);
        }
        Assert.True(
            MakeoverSave.MetaLevel == CharacterAfterTwoMakeovers,
            $"The player is stuck at character {MakeoverSave.MetaLevel} with {CountTasksOfCurrentCharacter()} completed tasks.\n"
                + Game.DescribeGameState().Split("\n")[0]
        );

        int CountTasksOfCurrentCharacter() => MakeoverSave.GetCompletedTasksOfCharacter(MakeoverSave.MetaLevel).Count;

        void TapAtRandomOrPressEscape()
        {
            // Away from home, or with the quit popup open, Escape is certain. Any other popup is
            // closed in one turn of twenty, so that it is mostly played through.
            if (Game.ScreenName != "home" || Game.PopupName == nameof(QuitPopup) || (Game.PopupName != "none" && random.Next(20) == 0))
                Game.PressKey(Key.Escape);
            else if (random.Next(4) == 0)
                Game.Tap(new Vector2(random.Next(1125), random.Next(2436)));
            else if (
                TappableButtonsAndPositions[random.Next(TappableButtonsAndPositions.Length)] is var place
                && (IsPosition(place) || IsVisible(place))
            )
                Game.Tap(place);
        }

        static bool IsPosition(string place) => place.StartsWith("px:");
    }
}
