namespace Workbench;

public sealed partial class SimulatedPlayer
{
    private const int MaxHomeScreenActions = 12;

    /// <summary>The buttons that the player taps in the popups of home icons, the preferred one first.</summary>
    private static readonly string[] PreferredPopupButtons =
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
        HasStoppedForToday = false;
        _lastProgressTime = game.PlayedSeconds;
        _energyRefillAttemptCount = 0;
        PlayerLevelLog.ContinueAfterRestart();
    }

    /// <summary>Goes to the home screen, closes the popups that open automatically, and then opens every icon with a badge.</summary>
    public void VisitHomeScreen(Action<string> onContentSeen, List<string> popupsOfEachVisit, Action onHomeReached)
    {
        List<string> seenPopups = [];
        CloseAutoOpenedPopupsAndFollowTutorials(LogSeenPopup);
        Node.Root.GetComponentsInChildren<TaskStripEntry>(activeOnly: true).ForEach(icon => onContentSeen(GetContentNameForLog(icon)));
        if (game.PopupName == "none" && game.ScreenName == "board")
            TapIfVisible("HomeButton");
        CloseAutoOpenedPopupsAndFollowTutorials(LogSeenPopup);
        popupsOfEachVisit.Add(seenPopups.Count == 0 ? "nothing" : string.Join(" ", seenPopups));
        if (game.ScreenName == "home")
            onHomeReached();
        OpenHomeIconsWithBadge(onContentSeen);
        BuyStarterPackAndGoldPass();
        CloseAutoOpenedPopupsAndFollowTutorials(onContentSeen);

        void LogSeenPopup(string name)
        {
            if (name != seenPopups.LastOrDefault())
                seenPopups.Add(name);
            onContentSeen(name);
        }
    }

    private void OpenHomeIconsWithBadge(Action<string> onContentSeen)
    {
        HashSet<string> visitedIcons = [];
        while (true)
        {
            // Some rewards are granted on the board, so the game may have left the home screen.
            ReturnHomeFromBoard(onContentSeen);
            var isHome = game.PopupName == "none" && game.ScreenName == "home";
            if (!isHome || IsInTutorial || visitedIcons.Count >= MaxHomeScreenActions)
                break;
            var icons = Node.Root.GetComponentsInChildren<BaseHomeIcon>(activeOnly: true).Where(icon => icon.IsVisible()).ToList();
            icons.ForEach(icon => onContentSeen(GetContentNameForLog(icon)));
            var iconToVisit = icons.Find(icon =>
                icon.NotificationBadge?.IsBadgeShown() == true && !visitedIcons.Contains(GetContentNameForLog(icon))
            );
            if (iconToVisit == null)
                break;
            visitedIcons.Add(GetContentNameForLog(iconToVisit));
            Tap(GetScreenPosition(iconToVisit.ButtonNode), SecondsToReadScreen);
            TapThroughCurrentPopup();
            CloseAutoOpenedPopupsAndFollowTutorials(onContentSeen);
        }
    }

    private void ReturnHomeFromBoard(Action<string> onContentSeen)
    {
        if (game.PopupName != "none" || game.ScreenName != "board" || IsInTutorial)
            return;
        if (TapIfVisible("HomeButton"))
            CloseAutoOpenedPopupsAndFollowTutorials(onContentSeen);
    }

    private void TapThroughCurrentPopup()
    {
        for (var moveCount = 0; moveCount < MaxHomeScreenActions && game.PopupName != "none"; moveCount++)
        {
            var hasMoved = TryPlayHatTrickOrGuessWho() || TryPlayMiniBoard() || TapIfVisible(PreferredPopupButtons);
            if (!hasMoved)
                return;
            Wait(SecondsToReadScreen);
        }
    }

    /// <summary>Returns the reported name of an event's popup, because several events share a popup class.</summary>
    private static string GetContentNameForLog(BasePopup popup) =>
        popup is RecurringEventPopupBase { Handler: not null } ? popup.GetNameForAnalytics() : popup.GetType().Name;

    /// <summary>Returns the name of the icon's feature, because several events share an icon class.</summary>
    public static string GetContentNameForLog(IFeatureIcon icon) => (icon.Feature ?? (object)icon).GetType().Name;

    private void CloseAutoOpenedPopupsAndFollowTutorials(Action<string> onPopupSeen)
    {
        const int IdleRoundsUntilDone = 4,
            TimeoutSeconds = 180;
        var endTime = game.PlayedSeconds + TimeoutSeconds;
        var idleRounds = 0;
        while (idleRounds < IdleRoundsUntilDone && game.PlayedSeconds < endTime)
        {
            var popup = PopupManager.FindPopupInTopLayer<BasePopup>();
            if (popup != null)
                onPopupSeen(GetContentNameForLog(popup));
            var isInputBlocked = !game.AcceptsInput || TutorialController.Instance.IsInputBlocked;
            var isBusy = isInputBlocked || TryFollowTutorial() || TryAdvanceOrCloseCurrentPopup();
            idleRounds = isBusy ? 0 : idleRounds + 1;
            Wait(0.5f);
        }
    }

    private bool TryAdvanceOrCloseCurrentPopup()
    {
        if (game.PopupName == "none")
            return false;
        AdvanceOrCloseCurrentPopup();
        return true;
    }

    /// <summary>Spends the coins on makeovers, and returns to the board.</summary>
    private void BuyMakeoverOrReturnToBoard()
    {
        Wait(SecondsToDecide);
        if (game.PopupName == "none" && !IsInTutorial)
            TapIfVisible("ApplyOptionButton", "Option0", "ContinueButton", CanAffordMakeover ? "TaskButton" : "PlayButton");
    }
}
