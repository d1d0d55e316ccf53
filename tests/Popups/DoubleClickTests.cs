namespace Tests.PopupsTests;

/// <summary>Whoever clicks twice means one thing, whatever the first click has led to.</summary>
public sealed class DoubleClickTests
{
    /// <summary>The second click comes after 0.1 s, and where it does nothing another one 0.3 s after the first.</summary>
    private static readonly float[] s_pauses = [0.1f, 0.15f];

    /// <summary>They lead out of the game, or into another.</summary>
    private static readonly string[] s_waysOut = ["DeleteAccount", "SaveLoad", "LanguageWarning", "Quit"];

    [Theory]
    [TakesLong]
    [InlineData("home")]
    [InlineData("board")]
    public void TheSecondClickPressesTheSameButtonOrNone(string place)
    {
        using var game = new HeadlessGame(isDeveloper: true);
        var tour = game.ArriveForTour(place).Where(popup => !s_waysOut.Contains(popup.Name));
        List<Button> clicked = [];
        Button.AnyClicked += clicked.Add;
        List<string> strays = [];
        foreach (var (name, open) in place == "home" ? tour : tour.Concat(AtStrip(game)))
        {
            Node? popup = null;
            HashSet<string> pressed = [];
            while (Next() is { } button)
            {
                var at = Camera.WorldToScreen(button.WorldRect.Center);
                clicked.Clear();
                game.Tap(at);
                foreach (var pause in s_pauses)
                {
                    game.RunFor(pause);
                    game.Tap(at);
                }
                if (clicked.Distinct().Count() > 1)
                    strays.Add($"{name}: {pressed.Last()}, then {clicked[^1].Node.Path}");
            }
            Assert.True(pressed.Count > 0, $"{name} has no button");

            Node? Next()
            {
                game.RunFor(0.2f);
                if (popup == null || popup != Top())
                {
                    HastyHandsTests.Sweep(game, place);
                    Node.Root.GetComponentsInChildren<PaymentStoreDialog>().ForEach(sheet => sheet.Node.Destroy());
                    Node.Root.GetComponentsInChildren<AdClip>().ForEach(clip => clip.Node.Destroy());
                    (game.User.Gem, game.User.Coin) = (500, 500);
                    open();
                    game.RunFor(0.8f);
                    game.RunUntil(() => game.AcceptsInput);
                    popup = Top();
                }
                var strip = SceneController.Instance!.SelectedItemButtons.Node;
                return HeadlessEngine
                    .GetReachableButtons()
                    .Where(button => popup == null ? strip.WorldRect.Contains(button.WorldRect.Center) : button.IsSelfOrDescendantOf(popup))
                    .FirstOrDefault(button => pressed.Add($"{button.Parent?.Name}/{button.Name}"));
            }
        }
        Assert.True(strays.Count == 0, string.Join("\n", strays));

        static Node? Top() => PopupManager.FindTopLayerPopup<BasePopup>()?.Node;
    }

    /// <summary>What lies in the strip below the board with such an item selected, and under a tool's panel.</summary>
    private static IEnumerable<(string Name, Action Open)> AtStrip(HeadlessGame game)
    {
        foreach (var item in (string[])["11_5", "170_1", "170_1 charging", "10_4 empty", "11_3 bubbled", "11_3 jelly"])
            yield return (item, () => Select(item));
        yield return ("Wand", () =>
        {
            Select("11_5");
            game.Tap("Wand/Button");
        });

        void Select(string item)
        {
            game.PutItem(item, 3, 4);
            game.RunFor(0.2f);
            game.Tap("3,4");
            game.RunFor(0.5f);
        }
    }
}
