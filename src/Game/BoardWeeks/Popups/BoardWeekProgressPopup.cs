/*
 * Builds the level list of the shown or running week and scrolls it to the player's current level.
 * Initialize loads the run, fills the texts, creates the rows and starts ScrollToLevel without
 * waiting for it. On the first showing of a run the scroll is slow and closing is refused until it
 * is over; IsProgressPopupShown on the run records this, so later openings jump straight to the
 * row. BoardWeekLevelRow draws one level by comparing its number with the run's Step.
 */
namespace RibbonRoom;

/// <summary>Lists the event's levels and their rewards below the grand prize.</summary>
public class BoardWeekProgressPopup : BasePopup
{
    private const float SecondsBeforeScrollToLevel = 1,
        ScrollSpeed = 1,
        SecondsBeforePopupOpensAutomatically = 0.8f;

    public Label EventDescriptionText = null!,
        GrandPrizeText = null!,
        GrandPrizeLevelText = null!;
    public Node GrandPrizeRewardsParent = null!;
    public FeatureCountdownView Countdown = null!;
    public ScrollView LevelScrollView = null!;

    private BoardWeekEntity _boardWeekEntity = null!;
    private string _eventNameForAnalytics = "";

    /// <summary>The icon from which the popup flies to its normal position while it opens.</summary>
    private Node? _iconWhereOpeningAnimationStarts;

    public override string GetNameForAnalytics() => _eventNameForAnalytics + "_progress";

    public void Initialize()
    {
        if (CurrentGame.Features!.BoardWeekHandler.ShownOrRunningWeekConfig is not { } configItem)
        {
            Close();
            return;
        }
        // The popup opens with a delay, so that the player sees the new board first.
        if (IsOpenedAutomatically)
            DelayOpening(SecondsBeforePopupOpensAutomatically);
        // Stays null when the strip has no event icon; the popup then opens with the base
        // animation.
        _iconWhereOpeningAnimationStarts = CurrentGame.TaskStrip!.Node.GetComponentInChildren<BoardWeekTaskStripIcon>()?.StarImage.Node;
        var boardData = CurrentGame.ShownBoardData;
        _boardWeekEntity = CurrentGame.Player!.FindBoardWeekEntity(configItem.Index)!;
        _eventNameForAnalytics = configItem.EventTag;
        // The texts, the grand prize and the rows share this list. It is zero-based while levels
        // count from 1, so level n is levels[n - 1].
        var levels = configItem.Levels.CreateLevelsOfEventRun(_boardWeekEntity);
        ShowTextsAndGrandPrize(configItem, levels, boardData.EventData!);

        var currentRow = CreateLevelRows(levels, boardData);
        ScrollToLevel(currentRow).FireAndForget();
    }

    private void ShowTextsAndGrandPrize(BoardWeekConfig weekConfig, List<LevelTableRow> levels, BoardWeekThemeData eventTheme)
    {
        TitleText!.Text = eventTheme.GetText("key_event_name");
        EventDescriptionText.Text = eventTheme.GetText("popup_progress_desc").Replace("[0]", $"{weekConfig.EventLevel}");
        GrandPrizeText.Text = eventTheme.GetText("key_grand_prize");
        GrandPrizeLevelText.Text = $"{levels.Count}";
        // The grand prize is evaluated against the main board, whereas the level rows use the
        // shown board.
        levels[^1].ShowLevelRewards(GrandPrizeRewardsParent, CurrentGame.MainBoardData);
    }

    /// <summary>
    /// Creates a row for each level except the last one, whose reward is the grand prize. Returns the row of the player's current level.
    /// </summary>
    private Node? CreateLevelRows(List<LevelTableRow> levels, BoardData boardData)
    {
        Node? currentRow = null;
        var levelWithGrandPrize = levels.Count;
        // Creates the rows from the highest level down. With 10 levels these are 9 to 1, as level
        // 10 is the grand prize. If Step is 10, no row matches and the method returns null.
        for (var level = levelWithGrandPrize - 1; level >= 1; level--)
        {
            var row = ViewFactory.Create<BoardWeekLevelRow>(nameof(BoardWeekLevelRow), LevelScrollView.Content);
            row.Initialize(level, levels[level - 1], _boardWeekEntity, boardData);
            if (level == _boardWeekEntity.Step)
                currentRow = row.Node;
        }
        return currentRow;
    }

    public override TweenSequence CreateOpeningAnimation()
    {
        var opening = base.CreateOpeningAnimation();
        if (_iconWhereOpeningAnimationStarts is null)
            return opening;
        // The resting position has to be read before the node is moved to the icon, since it is
        // the target of the flight.
        var rest = Node.Position;
        Node.WorldPosition = _iconWhereOpeningAnimationStarts.WorldPosition;
        // Runs in parallel and lasts as long as the base animation, so both finish together.
        return opening.AppendInParallel(Node.MoveLocal(rest, opening.TotalDuration).SetEase(Ease.OutQuart));
    }

    public override void OnCloseClicked()
    {
        // Ignores the click until ScrollToLevel has set the flag, so the first showing can't be
        // cut short.
        if (_boardWeekEntity.IsProgressPopupShown)
            base.OnCloseClicked();
    }

    protected override void UpdateEveryFrame() =>
        Countdown.ShowCountdownOrFinishedText(_boardWeekEntity.EventEndUnix - DateUtils.GetCurrentUnixMilliseconds());

    private async Task ScrollToLevel(Node? row)
    {
        // The rows were only just created and have to be laid out before a scroll target can be
        // found among them.
        LevelScrollView.Content.GetComponent<Layout>()!.PlaceChildren();
        if (row != null)
        {
            if (_boardWeekEntity.IsProgressPopupShown)
                LevelScrollView.JumpToNode(row);
            else
                await ScrollSlowlyToLevel(row);
        }
        // Also reached without a current row; otherwise the popup could not be closed once all
        // listed levels are done.
        _boardWeekEntity.IsProgressPopupShown = true;
        _boardWeekEntity.SavePlayerData();
    }

    private async Task ScrollSlowlyToLevel(Node row)
    {
        // Blocks input until the method is left, including when an await throws, for instance
        // because the popup is destroyed during the delay.
        using var inputBlock = InputBlocker.Block(this);
        await WaitUntilOpeningAnimationFinished();
        await Async.Delay(SecondsBeforeScrollToLevel, DestroyToken);
        await LevelScrollView.ScrollToNode(row, ScrollSpeed, ease: Ease.InOutSine);
    }
}

/// <summary>
/// One line of the level list. A level below Step is completed, the one equal to Step is current
/// and those above it are locked. With Step 4, level 3 has a check mark, level 4 the progress bar
/// and level 5 the lock.
/// </summary>
public class BoardWeekLevelRow : Component
{
    public Label LevelText = null!;
    public Picture LineToNextLevel = null!,
        EventPointIcon = null!;
    public Node LockedLevelStar = null!,
        CurrentLevelMarker = null!,
        LockImage = null!,
        CheckMarkImage = null!;
    public Node LevelRewardsParent = null!;
    public ProgressBar ProgressBar = null!;
    public Color CompletedLineColor;

    public void Initialize(int level, LevelTableRow levelRow, BoardWeekEntity eventEntity, BoardData boardData)
    {
        var isCompleted = level < eventEntity.Step;
        var isLocked = level > eventEntity.Step;
        var isCurrent = level == eventEntity.Step;
        var eventData = boardData.EventData!;
        LevelText.Text = $"{level}";
        var textStyle = isLocked ? eventData.ProgressLockedStarFontMaterial : eventData.ProgressUnLockedStarFontMaterial;
        // Without a style in the theme the label keeps its own.
        if (textStyle != null)
            LevelText.ApplyNamedStyle(textStyle);
        LockedLevelStar.SetActive(isLocked);
        LockImage.SetActive(isLocked);
        CheckMarkImage.SetActive(isCompleted);
        ProgressBar.Node.SetActive(isCurrent);
        CurrentLevelMarker.SetActive(isCurrent);
        // Completed levels get a coloured line and no reward views; current and locked levels show
        // what can still be won.
        if (isCompleted)
            LineToNextLevel.Color = CompletedLineColor;
        else
            levelRow.ShowLevelRewards(LevelRewardsParent, boardData);
        // Progress counts points within the current level, so it is compared with this level's
        // TotalXP alone.
        if (isCurrent)
            ShowProgress(levelRow.TotalXP, eventEntity.Progress, eventData.EventPoint);
    }

    private void ShowProgress(int neededPoints, int points, Sprite? pointIcon)
    {
        EventPointIcon.Sprite = pointIcon;
        ProgressBar.Initialize(neededPoints, points);
        ProgressBar.UpdateProgressText();
    }
}
