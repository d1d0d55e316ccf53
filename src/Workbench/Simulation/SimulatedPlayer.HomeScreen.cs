namespace Workbench;

public sealed partial class SimulatedPlayer
{
    private const int MaxHomeVisits = 12;

    /// <summary>What an icon's popup may offer, the better answer first.</summary>
    private static readonly string[] PreferredButtons =
    [
        "PrizeWheelPopup/StopButton",
        "ClaimButton",
        "CollectButton",
        "ContinueButton",
        "Popup/MainButton",
        "MainButton",
    ];

    public void StartPlaySession()
    {
        (HasStoppedForToday, _lastProgressTime, _refillAttemptCount) = (false, game.PlayedSeconds, 0);
        LevelLog.ContinueAfterRestart();
    }

    /// <summary>Comes home, answers what opens by itself, then looks into every icon that has a badge.</summary>
    public void VisitHomeIcons(Action<string> onSeen, List<string> openedPopups, Action onHomeReached)
    {
        List<string> met = [];
        AnswerOpeningPopups(onSeen, met);
        Node.Root.GetComponentsInChildren<TaskStripElement>(activeOnly: true).ForEach(icon => onSeen(GetName(icon)));
        if (game.PopupName == "none" && game.ScreenName == "board")
            TapIfVisible("HomeButton");
        AnswerOpeningPopups(onSeen, met);
        openedPopups.Add(met.Count == 0 ? "nothing" : string.Join(" ", met));
        if (game.ScreenName == "home")
            onHomeReached();

        HashSet<string> visited = [];
        while (IsHome() && !IsInTutorial && visited.Count < MaxHomeVisits)
        {
            var icons = Node.Root.GetComponentsInChildren<BaseHomeIcon>(activeOnly: true).Where(icon => icon.IsVisible()).ToList();
            icons.ForEach(icon => onSeen(GetName(icon)));
            if (icons.Find(icon => icon.NotificationBadge?.IsActive() == true && visited.Add(GetName(icon))) is not { } due)
                break;
            Tap(GetScreenPosition(due.ButtonNode), SecondsToRead);
            for (
                var i = 0;
                i < MaxHomeVisits
                    && game.PopupName != "none"
                    && (TryPlayHatTrickOrGuessWho() || TryPlayMiniBoard() || TapIfVisible(PreferredButtons));
                i++
            )
                Wait(SecondsToRead);
            AnswerOpeningPopups(onSeen, []);
        }
        BuyWorthwhileOffers();
        AnswerOpeningPopups(onSeen, []);

        // Some prizes are paid on the board.
        bool IsHome()
        {
            if (game.PopupName == "none" && game.ScreenName == "board" && !IsInTutorial && TapIfVisible("HomeButton"))
                AnswerOpeningPopups(onSeen, []);
            return game.PopupName == "none" && game.ScreenName == "home";
        }
    }

    /// <summary>Events share their popups, which say in reports what they are about.</summary>
    private static string GetName(BasePopup popup) =>
        popup is RecurringEventPopupBase { Handler: not null } ? popup.GetReportedName() : popup.GetType().Name;

    /// <summary>Events share their icons: the feature tells which it is.</summary>
    public static string GetName(IFeatureIcon icon) => (icon.Feature ?? (object)icon).GetType().Name;

    /// <summary>Until nothing more opens by itself.</summary>
    private void AnswerOpeningPopups(Action<string> onSeen, List<string> seenPopups)
    {
        for (var (quiet, end) = (0, game.PlayedSeconds + 180); quiet < 4 && game.PlayedSeconds < end; )
        {
            if (
                PopupManager.FindTopLayerPopup<BasePopup>() is { } open
                && GetName(open) is var popup
                && seenPopups.LastOrDefault() != popup
            )
            {
                seenPopups.Add(popup);
                onSeen(popup);
            }
            quiet++;
            if (!game.AcceptsInput || TutorialController.Instance.IsInputBlocked)
                quiet = 0;
            else if (TryFollowTutorial())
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
