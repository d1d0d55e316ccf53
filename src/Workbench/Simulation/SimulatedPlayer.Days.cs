namespace Workbench;

public sealed partial class SimulatedPlayer
{
    private const int LongestRound = 12;

    /// <summary>What an icon's popup may offer, the better answer first.</summary>
    private static readonly string[] Offers =
    [
        "PrizeWheelPopup/StopButton",
        "ClaimButton",
        "CollectButton",
        "ContinueButton",
        "Popup/MainButton",
        "MainButton",
    ];

    public void BeginSitting()
    {
        (IsTired, _lastProgress, _refillsTried) = (false, game.PlayedSeconds, 0);
        Diary.Reopen();
    }

    /// <summary>Comes home, answers what opens by itself, then looks into every icon that has a badge.</summary>
    public void LookAround(Action<string> meet, List<string> welcomes, Action atHome)
    {
        List<string> met = [];
        Settle(meet, met);
        Node.Root.GetAllInChildren<ScrollableItem>(activeOnly: true).ForEach(icon => meet(NameOf(icon)));
        if (game.PopupName == "none" && game.ScreenName == "board")
            TapIfVisible("HomeButton");
        Settle(meet, met);
        welcomes.Add(met.Count == 0 ? "nothing" : string.Join(" ", met));
        if (game.ScreenName == "home")
            atHome();

        HashSet<string> visited = [];
        while (IsHome() && !IsInLesson && visited.Count < LongestRound)
        {
            var icons = Node.Root.GetAllInChildren<BaseHomeIcon>(activeOnly: true).Where(icon => icon.IsButtonComponentEnabled()).ToList();
            icons.ForEach(icon => meet(NameOf(icon)));
            if (icons.Find(icon => icon.NotificationBadge?.IsActive() == true && visited.Add(NameOf(icon))) is not { } due)
                break;
            Tap(PlaceOf(due.ButtonRectTransform), SecondsToRead);
            for (var i = 0; i < LongestRound && game.PopupName != "none" && (PlayShow() || PlayHouse() || TapIfVisible(Offers)); i++)
                Wait(SecondsToRead);
            Settle(meet, []);
        }
        BuyWhatIsWorthIt();
        Settle(meet, []);

        // Some prizes are paid on the board.
        bool IsHome()
        {
            if (game.PopupName == "none" && game.ScreenName == "board" && !IsInLesson && TapIfVisible("HomeButton"))
                Settle(meet, []);
            return game.PopupName == "none" && game.ScreenName == "home";
        }
    }

    /// <summary>Events share their popups, which say in reports what they are about.</summary>
    private static string NameOf(BasePopup popup) =>
        popup is RecurringEventPopupBase { Handler: not null } ? popup.GetName() : popup.GetType().Name;

    /// <summary>Events share their icons: the feature tells which it is.</summary>
    public static string NameOf(IFeatureIcon icon) => (icon.Feature ?? (object)icon).GetType().Name;

    /// <summary>Until nothing more opens by itself.</summary>
    private void Settle(Action<string> meet, List<string> met)
    {
        for (var (quiet, end) = (0, game.PlayedSeconds + 180); quiet < 4 && game.PlayedSeconds < end; )
        {
            if (PopupManager.GetLastActivePopup<BasePopup>() is { } open && NameOf(open) is var popup && met.LastOrDefault() != popup)
            {
                met.Add(popup);
                meet(popup);
            }
            quiet++;
            if (!game.TakesInput || TutorialController.Instance.IsHolding)
                quiet = 0;
            else if (FollowLesson())
                quiet = 0;
            else if (game.PopupName != "none")
            {
                AnswerPopup();
                quiet = 0;
            }
            Wait(0.5f);
        }
    }
}
