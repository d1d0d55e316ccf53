/*
 * Clicks each reachable button of many popups and item panels three times at the same place and
 * collects the cases in which a different button reacted. For each entry of the tour,
 * FindNextButton restores the starting state if needed and returns a button that was not yet
 * tried, until none is left. The board adds the entries of GetItemAndBoosterSelectionActions to
 * the popups. Failures are reported together at the end.
 */
using static Tests.ItemCodes;

namespace Tests.PopupsTests;

/// <summary>The second click must not press a button that appears after the first.</summary>
public sealed class DoubleClickTests
{
    /// <summary>
    /// The pauses add up, so the clicks come 0, 0.1 and 0.25 seconds after the start.
    /// </summary>
    private static readonly float[] s_secondsBetweenClicks = [0.1f, 0.15f];

    /// <summary>Popups whose buttons close the game or load another save.</summary>
    private static readonly string[] s_namesOfPopupsThatEndTheGame = ["DeleteAccount", "SaveLoad", "LanguageWarning", "Quit"];

    [Theory]
    [SlowTest]
    [InlineData("home")]
    [InlineData("board")]
    public void RepeatedClicksOnAButtonNeverPressAnotherButton(string screen)
    {
        using var game = new HeadlessGame(isDeveloper: true);
        var tour = game.StartWithAllFeaturesAndGetPopups(screen).Where(popup => !s_namesOfPopupsThatEndTheGame.Contains(popup.Name));
        List<Button> clicked = [];
        Button.AnyButtonClicked += clicked.Add;
        List<string> wrongClicks = [];
        foreach (var (name, open) in screen == "home" ? tour : tour.Concat(GetItemAndBoosterSelectionActions(game)))
        {
            Node? popup = null;
            HashSet<string> pressed = [];
            while (FindNextButton() is { } button)
            {
                // The position is taken before the first click, because that click may move or
                // remove the button.
                var at = Camera.WorldToScreen(button.WorldRect.Center);
                // Clicks from opening the popup or from the previous button must not count for
                // this one.
                clicked.Clear();
                game.Tap(at);
                foreach (var pause in s_secondsBetweenClicks)
                {
                    game.RunFor(pause);
                    game.Tap(at);
                }
                // Several clicks on the same button are fine. Only a second, different button in
                // the list is an error.
                if (clicked.Distinct().Count() > 1)
                    wrongClicks.Add($"{name}: {pressed.Last()}, then {clicked[^1].Node.Path}");
            }
            // Without a button the loop would end at once and the entry would pass untested.
            Assert.True(pressed.Count > 0, $"{name} has no button");

            Node? FindNextButton()
            {
                game.RunFor(0.2f);
                // A click may have closed or replaced the popup, so it is opened again from a
                // clean screen. For selected items no popup is found, so this happens before each
                // button.
                if (popup == null || popup != FindTopPopup())
                {
                    HastyInputTests.CloseAllPopupsAndReturnToScreen(game, screen);
                    Node.Root.GetComponentsInChildren<PaymentStoreDialog>().ForEach(sheet => sheet.Node.Destroy());
                    Node.Root.GetComponentsInChildren<AdClip>().ForEach(clip => clip.Node.Destroy());
                    (game.User.Gem, game.User.Coin) = (500, 500);
                    open();
                    game.RunFor(0.8f);
                    game.RunUntil(() => game.AcceptsInput);
                    popup = FindTopPopup();
                }
                var itemPanel = BoardSceneController.Instance!.SelectedItemButtons.Node;
                // The filter has a side effect: Add returns false for names already tried, and
                // FirstOrDefault stops at the first new one, so each call marks just one button.
                // Buttons with equal names below equally named parents count as one.
                return HeadlessEngine
                    .GetReachableButtons()
                    .Where(button =>
                        popup == null ? itemPanel.WorldRect.Contains(button.WorldRect.Center) : button.IsSelfOrDescendantOf(popup)
                    )
                    .FirstOrDefault(button => pressed.Add($"{button.Parent?.Name}/{button.Name}"));
            }
        }
        Assert.True(wrongClicks.Count == 0, string.Join("\n", wrongClicks));

        static Node? FindTopPopup() => PopupManager.FindPopupInTopLayer<BasePopup>()?.Node;
    }

    private static IEnumerable<(string Name, Action Open)> GetItemAndBoosterSelectionActions(HeadlessGame game)
    {
        string[] items =
        [
            MakeupLevel5,
            PinkChest,
            $"{PinkChest} charging",
            $"{MakeupBagLevel4} empty",
            $"{MakeupLevel3} bubbled",
            $"{MakeupLevel3} jelly",
        ];
        foreach (var item in items)
            yield return (item, () => SelectItem(item));
        yield return ("Wand", () =>
        {
            SelectItem(MakeupLevel5);
            game.Tap("Wand/Button");
        });

        void SelectItem(string item)
        {
            // The item is placed on the same cell that is tapped afterwards. The pauses let the
            // game process each step before the next.
            game.PutItem(item, 3, 4);
            game.RunFor(0.2f);
            game.Tap("3,4");
            game.RunFor(0.5f);
        }
    }
}
