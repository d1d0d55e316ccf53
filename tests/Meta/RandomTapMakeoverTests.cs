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
        const int CharacterAfterTwoMakeovers = 3;
        var random = new Random(1);
        StartMakeoverAtTask(characterLevel: 1, completedTaskCount: 7, coins: 100_000);
        Game.ThrowOnLongInputBlocks(12);
        const double QuarterOfAnHour = 15 * 60;
        double end = Time.GameSeconds + QuarterOfAnHour;
        while (Time.GameSeconds < end && MakeoverSave.MetaLevel < CharacterAfterTwoMakeovers)
        {
            TapAtRandomOrPressEscape();
            Game.RunFrames(random.Next(1, 12), 0.05f);
        }
        Assert.True(
            MakeoverSave.MetaLevel == CharacterAfterTwoMakeovers,
            $"{MakeoverSave.MetaLevel} {MakeoverSave.GetCompletedTasksOfCharacter(MakeoverSave.MetaLevel).Count}\n{Game.DescribeGameState().Split("\n")[0]}"
        );

        void TapAtRandomOrPressEscape()
        {
            if (Game.ScreenName != "home" || Game.PopupName == nameof(QuitPopup) || (Game.PopupName != "none" && random.Next(20) == 0))
                Game.PressKey(Key.Escape);
            else if (random.Next(4) == 0)
                Game.Tap(new Vector2(random.Next(1125), random.Next(2436)));
            else if (
                TappableButtonsAndPositions[random.Next(TappableButtonsAndPositions.Length)] is var place
                && (place.StartsWith("px") || IsVisible(place))
            )
                Game.Tap(place);
        }
    }
}
