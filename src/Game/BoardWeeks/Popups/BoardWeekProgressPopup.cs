namespace RibbonRoom;

/// <summary>The ladder of an event's levels under its grand prize. At first sight it rolls down to where the player stands.</summary>
public class BoardWeekProgressPopup : BasePopup
{
    private const float TourDelay = 1,
        TourSpeed = 1,
        IntroDelay = 0.8f;

    public Label EventDescription = null!,
        GrandPrizeText = null!,
        GrandPrizeLevelText = null!;
    public Node RewardParent = null!;
    public CountdownBackgroundController Countdown = null!;
    public ScrollView ScrollRect = null!;

    private EventEntity _eventEntity = null!;
    private string _eventTag = "";

    /// <summary>The icon that the popup flies out of as it grows.</summary>
    private Node? _origin;

    public override string GetName() => _eventTag + "_progress";

    public void Initialize()
    {
        if (CurrentGame.Features!.BoardWeekHandler.Current is not { } configItem)
        {
            Close();
            return;
        }
        // She is to see the new board first.
        if (CameByItself)
            SetArrivalDelay(IntroDelay);
        _origin = CurrentGame.ShownBoard!.BoardScrollableAreaController.Node.GetInChildren<BoardWeekScrollableIconPresenter>()?.StarImage.Node;
        var boardData = CurrentGame.ShownBoardData;
        (_eventEntity, _eventTag) = (CurrentGame.Player!.GetEventEntity(configItem.Index)!, configItem.EventTag);
        var (eventData, levels) = (boardData.EventData!, configItem.Levels.LevelItems);
        TitleText!.Text = eventData.Text("key_event_name");
        EventDescription.Text = eventData.Text("popup_progress_desc").Replace("[0]", $"{configItem.EventLevel}");
        GrandPrizeText.Text = eventData.Text("key_grand_prize");
        GrandPrizeLevelText.Text = $"{levels.Count}";
        levels[^1].ShowPrizesIn(RewardParent, CurrentGame.MainBoard);

        Node? current = null;
        for (var level = levels.Count - 1; level >= 1; level--)
        {
            var row = Views.Create<BoardWeekProgressPopupItem>(nameof(BoardWeekProgressPopupItem), ScrollRect.Content);
            row.Initialize(level, levels[level - 1], _eventEntity, boardData);
            if (level == _eventEntity.Step)
                current = row.Node;
        }
        ScrollTo(current).Forget();
    }

    public override Sequence GetOpeningAnimation()
    {
        var opening = base.GetOpeningAnimation();
        if (_origin is null)
            return opening;
        var rest = Node.Position;
        Node.WorldPosition = _origin.WorldPosition;
        return opening.Join(Node.MoveLocal(rest, opening.TotalDuration).With(Ease.OutQuart));
    }

    public override void ClosePopupClick()
    {
        if (_eventEntity.IsProgressPopupShown)
            base.ClosePopupClick();
    }

    protected override void UpdateTick() => Countdown.Show(_eventEntity.EventEndUnix - DateUtils.CurrentMillisecond());

    private async Task ScrollTo(Node? row)
    {
        ScrollRect.Content.Get<Layout>()!.Apply();
        if (row != null && _eventEntity.IsProgressPopupShown)
            ScrollRect.FocusOnItem(row);
        else if (row != null)
        {
            // Whoever wants to close it meanwhile sees the rest in a hurry.
            using var hold = ScreenInput.Hold(this);
            await WaitUntilOpeningAnimationFinished();
            await Async.Delay(TourDelay, Life);
            await ScrollRect.FocusOnItemAsync(row, TourSpeed, ease: Ease.InOutSine);
        }
        _eventEntity.IsProgressPopupShown = true;
        _eventEntity.SaveBoard();
    }
}

/// <summary>One level of that ladder.</summary>
public class BoardWeekProgressPopupItem : Component
{
    public Label StepText = null!;
    public Picture Rail = null!,
        PointIcon = null!;
    public Node InactiveStar = null!,
        ActiveContainer = null!,
        LockImage = null!,
        TickImage = null!;
    public Node RewardParent = null!;
    public ProgressBar ProgressBar = null!;
    public Color ReachedRail;

    public void Initialize(int level, LevelItem levelItem, EventEntity eventEntity, BoardData boardData)
    {
        var (isCompleted, isLocked) = (level < eventEntity.Step, level > eventEntity.Step);
        var look = boardData.EventData!;
        StepText.Text = $"{level}";
        if ((isLocked ? look.ProgressLockedStarFontMaterial : look.ProgressUnLockedStarFontMaterial) is { } letters)
            StepText.ApplyStyle(letters);
        InactiveStar.SetActive(isLocked);
        LockImage.SetActive(isLocked);
        TickImage.SetActive(isCompleted);
        ProgressBar.Node.SetActive(!isCompleted && !isLocked);
        ActiveContainer.SetActive(ProgressBar.Node.Active);
        if (isCompleted)
            Rail.Color = ReachedRail;
        else
            levelItem.ShowPrizesIn(RewardParent, boardData);
        if (!ProgressBar.Node.Active)
            return;
        PointIcon.Sprite = look.EventPoint;
        ProgressBar.Initialize(levelItem.TotalXP, eventEntity.Progress);
        ProgressBar.SetText();
    }
}
