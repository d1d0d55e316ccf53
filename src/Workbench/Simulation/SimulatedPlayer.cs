namespace Workbench;

/// <summary>
/// Plays the real game through the pointer at the pace of a relaxed person, without the multiplier. Gems, tools and board weeks are for those who live with it.
/// </summary>
public sealed partial class SimulatedPlayer(HeadlessGame game)
{
    private const float SecondsToFindAPair = 1.6f;
    private const float SecondsToDrag = 0.7f;
    private const float SecondsToDecide = 1.5f;
    private const float SecondsBetweenTaps = 0.5f;
    private const float SecondsToRead = 2;
    private const float CoarseFrame = 0.25f;
    private const int LongestStandstill = 900;
    private const int RememberedTouches = 12;

    private readonly TutorialFollower _pupil = new(game);
    private readonly Queue<string> _touched = [];
    private double _lastProgress = game.PlayedSeconds;
    private int _progress;

    public LevelLog Diary { get; } = new(game);

    /// <summary>Whether the player stops for the day, instead of coming back at once when the energy has grown.</summary>
    public bool LeavesWithoutEnergy { get; init; }

    public bool IsTired { get; private set; }

    private BoardController Board => game.Board;

    private UserEntity User => game.User;

    private bool IsAtBoard => game.TakesInput && game.PopupName == "none" && game.ScreenName == "board";

    private static bool CanAffordMakeover => HeadlessEngine.Visible("MetaTaskIndicatorContainer") != null;

    private static bool IsInLesson => TutorialController.Instance.ActiveTutorial != null;

    /// <exception cref="PlayException">The game logged an error, or left the player without a way on.</exception>
    public LevelLog PlayUntil(Func<bool> isDone)
    {
        while (!isDone() || !IsAtBoard)
        {
            Diary.TurnPage();
            if (!game.TakesInput || TutorialController.Instance.IsHolding)
                Wait(0.3f);
            else if (FollowLesson())
                Wait(SecondsBetweenTaps);
            else if (game.PopupName != "none")
                AnswerPopup();
            else if (game.ScreenName == "home")
                VisitHome();
            else if (Board.EventEntity != null && !_isInBoardWeek)
                TapIfVisible("HomeButton");
            else if (Board.EnergyMultiplierHandler.Entity is { Multiplier: > 1 })
                TurnMultiplier();
            else if (
                !(
                    Deliver()
                    || UseStripIcon()
                    || Merge()
                    || Collect()
                    || OpenBoxes()
                    || TakeReward()
                    || FetchFromBag()
                    || UseTool()
                    || Produce()
                    || Uncrowd()
                )
            )
                Idle();
            CheckProgress();
        }
        return Diary;
    }

    private static Vector2 PlaceOf(Node node) => Camera.ToScreen(node.WorldRect.Center);

    private Vector2 PlaceOf(ItemController item) => game.Cell(item.Entity.BoardIndex.x, item.Entity.BoardIndex.y);

    private void CheckProgress()
    {
        int progress = Diary.Levels.Append(Diary.BoardWeek).Sum(level => level.Tasks.Count + level.Energy);
        // Unlimited energy is not counted, and a high wish may take her long.
        if (progress != _progress || User.UnlimitedEnergyEntity.Active)
            (_progress, _lastProgress) = (progress, game.PlayedSeconds);
        else if (game.PlayedSeconds - _lastProgress > LongestStandstill)
            throw new PlayException(
                $"The player stands still.\nlast touched: {string.Join(", ", _touched)}\non top of the board: {Pointer.HitTest(game.Cell(3, 3))?.Path}; lesson {TutorialController.Instance.ActiveIndex}\n{string.Join('\n', game.Messages.TakeLast(RememberedTouches))}\n{game.Show()}wanted: {string.Join("; ", OpenTasks.Select(LevelLog.Describe))}"
            );
    }

    private void Remember(Vector2 place)
    {
        var hit = Pointer.HitTest(place);
        Remember($"{game.ScreenName} {game.PopupName} {hit?.GetInParents<ItemController>()?.Entity.ToString() ?? hit?.Name}");
    }

    private void Remember(string touch)
    {
        _touched.Enqueue(touch);
        if (_touched.Count > RememberedTouches)
            _touched.Dequeue();
    }

    private void Wait(float seconds) =>
        game.Frames((int)MathF.Ceiling(seconds / CoarseFrame), seconds / MathF.Ceiling(seconds / CoarseFrame));

    private void Tap(Vector2 place, float secondsAfter = SecondsBetweenTaps)
    {
        Remember(place);
        game.Tap(place);
        Diary.Page.Taps++;
        Wait(secondsAfter);
    }

    /// <summary>Taps the first of these buttons that the pointer can reach.</summary>
    private bool TapIfVisible(params string[] paths)
    {
        var node = paths
            .Select(HeadlessEngine.Visible)
            .FirstOrDefault(node => node != null && Pointer.HitTest(PlaceOf(node))?.IsWithin(node) == true);
        if (node == null)
            Wait(SecondsBetweenTaps);
        else
            Tap(PlaceOf(node));
        return node != null;
    }

    private void Drag(Vector2 from, Vector2 to)
    {
        Remember(from);
        game.Drag(from, to, 0.05f);
        Diary.Page.Drags++;
        Wait(SecondsToDrag);
    }

    private bool FollowLesson()
    {
        if (IsInLesson)
            Wait(SecondsToRead);
        return IsInLesson && _pupil.Obey();
    }

    private void AnswerPopup()
    {
        Wait(SecondsToRead);
        // A lesson may begin in what she has just opened.
        if (IsInLesson)
            return;
        if (game.PopupName == nameof(EnergyPopup) && Refill())
            return;
        if (game.PopupName is nameof(ItemPickBoxSelectionPopup) or nameof(PickChestConceptRewardPickPopup))
        {
            TapIfVisible("row/Options", "DailyChallengePickOptionItem/SelectButton");
            TapIfVisible("PickButton");
            return;
        }
        if (game.PopupName == "none" || !game.TakesInput || (CanAffordMakeover && TapIfVisible("TaskDoneButton")))
            return;
        string[] answers =
        [
            "NewCharacterPopup/UnlockButton",
            "CardPackRewardPopup/CollectButton",
            "CardPackRewardPopup/BackClickButton",
            "CommonLastChancePopup/QuitButton",
        ];
        if (
            TapIfVisible([.. answers, "Popup/CloseButton", $"{game.PopupName}/CloseButton", "Popup/MainButton", "ContinueButton"])
            || game.PopupName == "none"
        )
            return;
        Tap(new(Screen.Width / 2, 100));
        if (game.TakesInput && game.PopupName != "none")
            game.PressKey(Key.Escape);
    }

    /// <summary>Spends the coins on makeovers, and goes back to the board.</summary>
    private void VisitHome()
    {
        Wait(SecondsToDecide);
        if (game.PopupName == "none" && !IsInLesson)
            TapIfVisible("MetaOptionApplyButton", "Option0", "ContinueButton", CanAffordMakeover ? "TaskButton" : "PlayButton");
    }

    private void TurnMultiplier()
    {
        TapIfVisible("MultiplierButton");
        Wait(SecondsToDecide);
        TapIfVisible("ChangeButton");
    }

    /// <summary>Nothing can be done now: without energy the player leaves until it is back, otherwise waits for a spawner.</summary>
    private void Idle()
    {
        if (HasEnergy || Board.BoardTask.ActiveTasks.Count != Cards.Count || Cards.Exists(card => card.IsCompleted))
        {
            Diary.Page.WaitedSeconds += 1;
            Wait(1);
            return;
        }
        if (Refill())
            return;
        if (LeavesWithoutEnergy)
        {
            IsTired = true;
            return;
        }
        Diary.EndSitting();
        game.Minimise(Board.BoardData.GetMaxUserEnergy() * game.Master.CurrentBoardUpdateStepMs / 1000.0);
        Wait(SecondsToRead);
    }
}
