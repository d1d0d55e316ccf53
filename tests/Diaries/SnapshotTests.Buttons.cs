/*
 * Walks through the popups of a start screen, presses their buttons one after another and compares
 * a diary of the reactions with a recorded snapshot. For each popup, PressNextButton is called at
 * three scroll positions until it finds no further button. A call closes what is open, opens the
 * popup anew and presses one button, so a press meets a fresh popup although one game serves the
 * whole run. The dictionary of press counts carries the progress from call to call.
 */
using Tests.PopupsTests;
using Tests.TasksTests;

namespace Tests.DiariesTests;

// Presses each button of each popup.
public sealed partial class SnapshotTests
{
    /// <summary>The second button with the same name is pressed without any gems and coins.</summary>
    private const int MaxPressedButtonsWithSameName = 3;

    private const int MaxRecordedTextsPerButtonPress = 6;

    /// <summary>
    /// These are skipped entirely, because the walk goes on in the same game after every press.
    /// </summary>
    private static readonly string[] s_popupsThatEndOrReplaceTheGame = ["DeleteAccount", "SaveLoad", "LanguageWarning", "Quit"];

    [Theory]
    [SlowTest]
    [InlineData("home")]
    [InlineData("board")]
    public void EachButtonOfEachPopupRespondsAsRecorded(string screenName)
    {
        using var game = new HeadlessGame(isDeveloper: true);
        game.StartAnalyticsReportJournal();
        var diary = new StringWriter();
        foreach (var (popup, open) in game.StartWithAllFeaturesAndGetPopups(screenName))
            if (!s_popupsThatEndOrReplaceTheGame.Contains(popup))
            {
                diary.WriteLine($"# {popup}");
                var pressed = new Dictionary<string, int>();
                // The counts in "pressed" outlast a change of the scroll position, so a group of
                // buttons that was used up at 0 notches is not pressed again at 6 or 20.
                foreach (var notches in (int[])[0, 6, 20])
                    while (PressNextButton(open, pressed, notches)) { }
            }
        SnapshotRecorder.CompareWithRecordedSnapshot($"buttons at {screenName}", diary.ToString());

        bool PressNextButton(Action open, Dictionary<string, int> pressed, int notches)
        {
            HastyInputTests.CloseAllPopupsAndReturnToScreen(game, screenName);
            game.GameRoot.PlayerSave.Settings.IsSoundMuted = false;
            SetGemsAndCoins(500);
            open();
            game.RunFor(1.5f);
            game.RunUntil(() => game.AcceptsInput);
            // Without a scroll view, 6 and 20 notches would only repeat what 0 notches has shown,
            // so the walk ends there.
            if (GetTopPopup() is not { } top || (notches > 0 && top.GetComponentInChildren<ScrollView>() == null))
                return false;
            if (notches > 0)
            {
                game.ScrollWheel("px:560,1300", -notches);
                game.RunFor(1);
            }
            // Numbers in names become 0, so Slot1/Buy and Slot2/Buy form one group, Slot0/Buy. Its
            // press count is the index of the next button: 0, 1 and 2 pick the first three, and at
            // 3 nothing is left, so the next group gets its turn.
            var next = HeadlessEngine
                .GetReachableButtons()
                .Where(button => button.IsSelfOrDescendantOf(top))
                .GroupBy(button => SnapshotRecorder.RemoveNumbers($"{button.Parent?.Name}/{button.Name}"))
                .Select(alike =>
                    (
                        Name: alike.Key,
                        Button: alike.Take(MaxPressedButtonsWithSameName).ElementAtOrDefault(pressed.GetValueOrDefault(alike.Key))
                    )
                )
                .FirstOrDefault(alike => alike.Button != null);
            if (next.Button is not { } button)
                return false;
            var turn = pressed[next.Name] = pressed.GetValueOrDefault(next.Name) + 1;
            if (turn == 2)
                SetGemsAndCoins(0);
            game.RunFor(0.1f);
            // Makes the result independent of earlier buttons.
            Rng.SetSeed($"{top.Name} {next.Name} {turn}".Aggregate(17, (seed, letter) => seed * 31 + letter));

            var words = GetPopupTexts(top);
            // Empties the journal, so that the reports read after the press do not include those
            // from opening the popup.
            game.AnalyticsReportJournal!.GetReportsSinceLastCall();
            diary.WriteLine($"{next.Name} {turn}: {GameReactionRecorder.PerformActionAndGetReactions(game, () => PressButton(button))}");
            if (
                GetTopPopup() == top
                && GetPopupTexts(top).Except(words).Take(MaxRecordedTextsPerButtonPress).ToList() is { Count: > 0 } others
            )
                diary.WriteLine($"  says {string.Join(" | ", others)}");
            foreach (var report in GameScriptResultWriter.DescribeReports(game.AnalyticsReportJournal.GetReportsSinceLastCall()).Distinct())
                diary.WriteLine($"  reported {report}");
            return true;
        }

        void PressButton(Node button)
        {
            game.TapNode(button);
            game.RunFor(1.5f);
            if (HeadlessEngine.FindVisibleNode("PaymentStoreDialog/TakeButton") != null)
                game.ConfirmPurchase();
        }

        void SetGemsAndCoins(int count) => (game.User.Gem, game.User.Coin) = (count, count);
    }

    private static Node? GetTopPopup() => PopupManager.FindPopupInTopLayer<BasePopup>()?.Node;

    /// <summary>
    /// With numbers turned into 0, a countdown that has moved on does not count as a new text.
    /// </summary>
    private static List<string> GetPopupTexts(Node popup) =>
        [
            .. popup
                .GetComponentsInChildren<Label>(activeOnly: true)
                .Select(label => SnapshotRecorder.RemoveNumbers(label.Text))
                .Where(text => text != "")
                .Distinct(),
        ];
}
