/*
 * Goes through the popups that the tour of a place offers, presses their buttons one by one and
 * compares all the answers with a kept diary in one go at the end. PressNext opens the popup anew
 * for each press, since the one before may have closed or changed it. The dictionary of presses is
 * what carries over between its calls, and tells it which button is next. It returns false when
 * nothing is left to press at the given scroll position.
 */
using Tests.PopupsTests;
using Tests.TasksTests;

namespace Tests.DiariesTests;

// Whatever can be pressed in a popup answers as it did when somebody last read its diary.
public sealed partial class DiaryTests
{
    /// <summary>Of buttons with one name, such as the tiles of a list, so many are pressed. The second one by who has nothing.</summary>
    private const int Alike = 3;

    /// <summary>
    /// Of the texts that a press brings up in the same popup, no more than these are written.
    /// </summary>
    private const int MostWords = 6;

    /// <summary>They lead out of the game, or into another.</summary>
    private static readonly string[] s_waysOut = ["DeleteAccount", "SaveLoad", "LanguageWarning", "Quit"];

    [Theory]
    [TakesLong]
    [InlineData("home")]
    [InlineData("board")]
    public void EachButtonOfEachPopup(string place)
    {
        using var game = new HeadlessGame(isDeveloper: true);
        game.StartReportJournal();
        var diary = new StringWriter();
        foreach (var (popup, open) in game.ArriveForTour(place))
            if (!s_waysOut.Contains(popup))
            {
                diary.WriteLine($"# {popup}");
                var pressed = new Dictionary<string, int>();
                // The counts are kept from one scroll position to the next, so a name that has had
                // its three presses at the top is not pressed again further down.
                foreach (var notches in (int[])[0, 6, 20])
                    while (PressNext(open, pressed, notches)) { }
            }
        Diary.Compare($"buttons at {place}", diary.ToString());

        bool PressNext(Action open, Dictionary<string, int> pressed, int notches)
        {
            HastyHandsTests.Sweep(game, place);
            game.Master.BoardEntity.Settings.IsSoundMuted = false;
            SetPurse(500);
            open();
            game.RunFor(1.5f);
            game.RunUntil(() => game.AcceptsInput);
            // Without a scroll view, turning the wheel would show no other buttons than the first
            // round did.
            if (Top() is not { } top || (notches > 0 && top.GetComponentInChildren<ScrollView>() == null))
                return false;
            if (notches > 0)
            {
                game.ScrollWheel("px:560,1300", -notches);
                game.RunFor(1);
            }
            // The count of earlier presses is the index of the next button. Of five tiles with one
            // name, those at 0, 1 and 2 are pressed; at count 3 nothing is found, and the next
            // name has its turn.
            var next = HeadlessEngine
                .GetReachableButtons()
                .Where(button => button.IsSelfOrDescendantOf(top))
                .GroupBy(button => Diary.Plain($"{button.Parent?.Name}/{button.Name}"))
                .Select(alike => (Name: alike.Key, Button: alike.Take(Alike).ElementAtOrDefault(pressed.GetValueOrDefault(alike.Key))))
                .FirstOrDefault(alike => alike.Button != null);
            if (next.Button is not { } button)
                return false;
            // Counted before the press, or else the loop would choose the same button again and
            // not end. The popup has been opened with a full purse even when the second press
            // finds it empty.
            var turn = pressed[next.Name] = pressed.GetValueOrDefault(next.Name) + 1;
            if (turn == 2)
                SetPurse(0);
            game.RunFor(0.1f);
            // What is drawn by lot does not hang on the buttons before.
            Rng.SetSeed($"{top.Name} {next.Name} {turn}".Aggregate(17, (seed, letter) => seed * 31 + letter));

            var words = Read(top);
            // Throws away what opening the popup has reported, so that only what follows the press
            // is written.
            game.Journal!.TakeNewEntries();
            diary.WriteLine($"{next.Name} {turn}: {Echo.Of(game, () => Press(button))}");
            if (Top() == top && Read(top).Except(words).Take(MostWords).ToList() is { Count: > 0 } others)
                diary.WriteLine($"  says {string.Join(" | ", others)}");
            foreach (var report in Transcript.DescribeReports(game.Journal.TakeNewEntries()).Distinct())
                diary.WriteLine($"  reported {report}");
            return true;
        }

        // Plays on long enough for an answer to show, and goes through with a purchase if the
        // store asks.
        void Press(Node button)
        {
            game.TapOn(button);
            game.RunFor(1.5f);
            if (HeadlessEngine.FindVisibleNode("PaymentStoreDialog/TakeButton") != null)
                game.ConfirmPurchase();
        }

        void SetPurse(int count) => (game.User.Gem, game.User.Coin) = (count, count);
    }

    private static Node? Top() => PopupManager.FindTopLayerPopup<BasePopup>()?.Node;

    /// <summary>
    /// Numbers become 0, so a clock that goes from 12:30 to 12:29 does not count as a new text.
    /// </summary>
    private static List<string> Read(Node popup) =>
        [
            .. popup
                .GetComponentsInChildren<Label>(activeOnly: true)
                .Select(label => Diary.Plain(label.Text))
                .Where(text => text != "")
                .Distinct(),
        ];
}
