/*
 * Hurries through two makeovers with seeded random taps and Escape presses, and fails if the third
 * character isn't reached in fifteen minutes of game time. The loop header runs 1 to 11 frames
 * after each move, so input also arrives while the screen is still changing.
 */
namespace Tests.MetaTests;

public class RestlessMakeoverTests : MakeoverTest
{
    private static readonly string[] Places =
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

    /// <summary>A player who taps as soon as the screen lets her never gets into a makeover from which there is no way on.</summary>
    [Fact]
    public void Makeovers_go_on_however_hastily_they_are_played()
    {
        var whim = new Random(1);
        // Seven of ten tasks are done and coins are plentiful, so a stop can't come from lack of
        // money.
        Arrange(1, 7, 100_000);
        Game.LimitInputBlocks(12);
        for (double end = Time.GameSeconds + 15 * 60; Time.GameSeconds < end && Meta.MetaLevel < 3; Game.RunFrames(whim.Next(1, 12), 0.05f))
        {
            if (Game.ScreenName != "home" || Game.PopupName == nameof(QuitPopup) || (Game.PopupName != "none" && whim.Next(20) == 0))
                Game.PressKey(Key.Escape);
            else if (whim.Next(4) == 0)
                Game.Tap(new Vector2(whim.Next(1125), whim.Next(2436)));
            else if (Places[whim.Next(Places.Length)] is var place && (place.StartsWith("px") || Sees(place)))
                Game.Tap(place);
        }
        // On failure the message gives the character, her finished tasks and the first line of the
        // game's state.
        Assert.True(
            Meta.MetaLevel == 3,
            $"{Meta.MetaLevel} {Meta.GetCompletedTasks(Meta.MetaLevel).Count}\n{Game.DescribeState().Split("\n")[0]}"
        );
    }
}
