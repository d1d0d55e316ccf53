/*
 * Decides what the simulated player does while a popup or tutorial is on the screen.
 * TapThroughCurrentPopup plays a popup's content for its rewards, whereas
 * CloseAutoOpenedPopupsAndFollowTutorials works until the game has been quiet for a while. The
 * latter handles tutorials before popups, and AdvanceOrCloseCurrentPopup picks the answer for a
 * single popup. Both loops are bounded, by moves or by played time, so a popup that does not react
 * cannot keep them going forever.
 */
namespace Workbench;

/// <summary>Answers popups, and follows or closes tutorials.</summary>
internal sealed class PopupMoves(HeadlessGame game, SimulatedPointer pointer, Func<bool> tryRefillEnergy, bool closesTutorials)
{
    private const int MaxMovesInPopup = 12;
    private readonly HatAndTileMoves _hatAndTileMoves = new(pointer);
    private readonly MiniBoardMoves _miniBoardMoves = new(pointer);
    private readonly TutorialAutoPlayer _tutorialAutoPlayer = new(game);

    /// <summary>The buttons that the player taps in the popups of home icons, the preferred one first.</summary>
    public static readonly string[] PreferredPopupButtons =
    [
        "PrizeWheelPopup/StopButton",
        "ClaimButton",
        "CollectButton",
        "ContinueButton",
        "Popup/MainButton",
        "MainButton",
    ];

    public void TapThroughCurrentPopup()
    {
        for (var moveCount = 0; moveCount < MaxMovesInPopup && game.PopupName != "none"; moveCount++)
        {
            // The two board-like events come first because they need their own sequence of moves.
            // The general buttons are tapped only if neither of them made a move.
            var hasMoved =
                _hatAndTileMoves.TryPlayHatTrickOrGuessWho()
                || _miniBoardMoves.TryPlayMiniBoard()
                || pointer.TapIfVisible(PreferredPopupButtons);
            if (!hasMoved)
                return;
            pointer.Wait(SimulatedPointer.SecondsToReadScreen);
        }
    }

    /// <summary>
    /// Calls onPopupSeen in every round in which a popup is open, so the same name can be passed
    /// many times.
    /// </summary>
    public void CloseAutoOpenedPopupsAndFollowTutorials(Action<string> onPopupSeen)
    {
        const int IdleRoundsUntilDone = 4,
            TimeoutSeconds = 180;
        var endTime = game.PlayedSeconds + TimeoutSeconds;
        var idleRounds = 0;
        // Four idle rounds in a row, each with a wait of 0.5 s, make about 2 s of quiet. Any
        // activity sets the count back to 0, which leaves time for a popup that opens after
        // another one.
        while (idleRounds < IdleRoundsUntilDone && game.PlayedSeconds < endTime)
        {
            var popup = PopupManager.FindPopupInTopLayer<BasePopup>();
            if (popup != null)
                onPopupSeen(GetContentNameForLog(popup));
            // The first true condition ends the evaluation, so nothing is tapped while the game
            // must be waited for, and no popup is closed in a round that followed a tutorial.
            var isBusy = pointer.MustWaitForGame || TryFollowTutorial() || TryAdvanceOrCloseCurrentPopup();
            idleRounds = isBusy ? 0 : idleRounds + 1;
            pointer.Wait(0.5f);
        }
    }

    /// <summary>Returns the reported name of an event's popup, because several events share a popup class.</summary>
    private static string GetContentNameForLog(BasePopup popup) =>
        popup is RecurringEventPopupBase { Handler: not null } ? popup.GetNameForAnalytics() : popup.GetType().Name;

    private bool TryAdvanceOrCloseCurrentPopup()
    {
        if (game.PopupName == "none")
            return false;
        AdvanceOrCloseCurrentPopup();
        return true;
    }

    public void AdvanceOrCloseCurrentPopup()
    {
        pointer.Wait(SimulatedPointer.SecondsToReadScreen);
        // A tutorial may have started in the popup that has just opened.
        if (IsInTutorial)
            return;
        // If the refill fails, the code goes on and closes the energy popup like any other.
        if (game.PopupName == nameof(EnergyPopup) && tryRefillEnergy())
            return;
        if (game.PopupName is nameof(PickBoxSelectionPopup) or nameof(DailyChallengeRewardChoicePopup))
        {
            // These popups need a choice before it can be confirmed, so an option is tapped first
            // and the pick button second.
            pointer.TapIfVisible("row/Options", "DailyChallengeRewardOption/SelectButton");
            pointer.TapIfVisible("PickButton");
            return;
        }
        if (game.PopupName == "none" || !pointer.AcceptsInput)
            return;
        // The pay button is tried only if a makeover is affordable; otherwise, or if it is not
        // visible, the usual buttons follow.
        var hasAnswered = (CanAffordMakeover && pointer.TapIfVisible("PayButton")) || TryTapMainOrCloseButton();
        if (!hasAnswered && game.PopupName != "none")
            ClosePopupByTapOrEscape();
    }

    private bool TryTapMainOrCloseButton() =>
        pointer.TapIfVisible(
            "NewCharacterPopup/UnlockButton",
            "CardPackOpeningPopup/CollectButton",
            "CardPackOpeningPopup/BackgroundButton",
            "DeclineOfferPopup/QuitButton",
            "Popup/CloseButton",
            $"{game.PopupName}/CloseButton",
            "Popup/MainButton",
            "ContinueButton"
        );

    /// <summary>
    /// The last resort when no known button is visible: a tap, then Escape if the popup is still
    /// open and input is accepted.
    /// </summary>
    private void ClosePopupByTapOrEscape()
    {
        pointer.Tap(new(Screen.Width / 2, 100));
        if (pointer.AcceptsInput && game.PopupName != "none")
            game.PressKey(Key.Escape);
    }

    /// <summary>
    /// Judged by the badge on the task button, not by the coin balance.
    /// </summary>
    public static bool CanAffordMakeover => HeadlessEngine.FindVisibleNode("TaskButton/NotificationBadge") != null;

    public static bool IsInTutorial => Tutorials.ActiveStep != null;

    public bool TryFollowTutorial()
    {
        if (!IsInTutorial)
            return false;
        pointer.Wait(SimulatedPointer.SecondsToReadScreen);
        if (closesTutorials && Tutorials.ActiveStep is { CanBeDismissed: true })
        {
            game.PressKey(Key.Escape);
            return true;
        }
        // The tutorial is checked again because it may have ended during the wait above.
        return IsInTutorial && _tutorialAutoPlayer.TryFollowHint();
    }
}
