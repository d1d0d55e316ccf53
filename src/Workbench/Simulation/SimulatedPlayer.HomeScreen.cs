namespace Workbench;

public sealed partial class SimulatedPlayer
{
    private const int MaxHomeScreenActions = 12;

    public void StartPlaySession()
    {
        HasStoppedForToday = false;
        _lastProgressTime = _game.PlayedSeconds;
        _energyRefillAttemptCount = 0;
        PlayerLevelLog.ContinueAfterRestart();
    }

    /// <summary>Goes to the home screen, closes the popups that open automatically, and then opens every icon with a badge.</summary>
    public void VisitHomeScreen(Action<string> onContentSeen, List<string> popupsOfEachVisit, Action onHomeReached)
    {
        List<string> seenPopups = [];
        _popupMoves.CloseAutoOpenedPopupsAndFollowTutorials(LogSeenPopup);
        Node.Root.GetComponentsInChildren<TaskStripEntry>(activeOnly: true).ForEach(icon => onContentSeen(GetContentNameForLog(icon)));
        if (_game.PopupName == "none" && _game.ScreenName == "board")
            _pointer.TapIfVisible("HomeButton");
        _popupMoves.CloseAutoOpenedPopupsAndFollowTutorials(LogSeenPopup);
        popupsOfEachVisit.Add(seenPopups.Count == 0 ? "nothing" : string.Join(" ", seenPopups));
        if (_game.ScreenName == "home")
            onHomeReached();
        OpenHomeIconsWithBadge(onContentSeen);
        BuyStarterPackAndGoldPass();
        _popupMoves.CloseAutoOpenedPopupsAndFollowTutorials(onContentSeen);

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
            var isHome = _game.PopupName == "none" && _game.ScreenName == "home";
            if (!isHome || PopupMoves.IsInTutorial || visitedIcons.Count >= MaxHomeScreenActions)
                break;
            var icons = Node.Root.GetComponentsInChildren<BaseHomeIcon>(activeOnly: true).Where(icon => icon.IsVisible()).ToList();
            icons.ForEach(icon => onContentSeen(GetContentNameForLog(icon)));
            var iconToVisit = icons.Find(icon =>
                icon.NotificationBadge?.IsBadgeShown() == true && !visitedIcons.Contains(GetContentNameForLog(icon))
            );
            if (iconToVisit == null)
                break;
            visitedIcons.Add(GetContentNameForLog(iconToVisit));
            _pointer.Tap(SimulatedPointer.GetScreenPosition(iconToVisit.ButtonNode), SimulatedPointer.SecondsToReadScreen);
            _popupMoves.TapThroughCurrentPopup();
            _popupMoves.CloseAutoOpenedPopupsAndFollowTutorials(onContentSeen);
        }
    }

    private void ReturnHomeFromBoard(Action<string> onContentSeen)
    {
        if (_game.PopupName != "none" || _game.ScreenName != "board" || PopupMoves.IsInTutorial)
            return;
        if (_pointer.TapIfVisible("HomeButton"))
            _popupMoves.CloseAutoOpenedPopupsAndFollowTutorials(onContentSeen);
    }

    /// <summary>Returns the name of the icon's feature, because several events share an icon class.</summary>
    public static string GetContentNameForLog(IFeatureIcon icon) => (icon.Feature ?? (object)icon).GetType().Name;

    /// <summary>Spends the coins on makeovers, and returns to the board.</summary>
    private void BuyMakeoverOrReturnToBoard()
    {
        _pointer.Wait(SimulatedPointer.SecondsToDecide);
        if (_game.PopupName == "none" && !PopupMoves.IsInTutorial)
            _pointer.TapIfVisible(
                "ApplyOptionButton",
                "Option0",
                "ContinueButton",
                PopupMoves.CanAffordMakeover ? "TaskButton" : "PlayButton"
            );
    }
}
