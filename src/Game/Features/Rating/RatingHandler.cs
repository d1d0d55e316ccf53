namespace RibbonRoom;

/// <summary>
/// Decides after each task whether to ask, by the number of tasks done: their own numbers jump once they are generated.
/// What the player never got to answer wasn't asked.
/// </summary>
public sealed class RatingHandler
    : FeatureHandlerBase,
        IEventReceiver<RewardsShowEvents.RewardsShowOpened>,
        IEventReceiver<CanvasEvents.TutorialScreenChanged>
{
    private const int MaxReviewRequests = 3,
        TasksBeforeFirstQuestion = 13,
        TasksBeforeFirstReview = 60,
        TasksBetweenLaterReviews = 100;

    private enum RatingQuestion
    {
        None,

        /// <summary>Only who likes the game is asked for stars.</summary>
        DoYouLikeIt,
        HowManyStars,
    }

    public override bool IsActive => IsInitialized;

    public static RatingHandler? Current => CurrentGame.Features?.GetHandler<RatingHandler>();

    private static BoardEntity Player => CurrentGame.Player!;

    public override void Initialize()
    {
        ID = FeatureIDs.Rating;
        IsInitialized = true;
    }

    /// <summary>A task has been done, or the player has just said that she likes the game.</summary>
    public void OpenRatingPopupIfDue(bool isAfterYesAnswer = false, bool waitsForOtherPopups = false)
    {
        if (!Device.IsOnline || TutorialController.Instance.HasActiveStep())
            return;
        var tasks = Player.BoardTask.GetTotalCompletedTaskCount();
        var question = GetDueQuestion(Player, tasks);
        if (question == RatingQuestion.DoYouLikeIt)
        {
            if (waitsForOtherPopups)
                PopupManager.OpenWhenIdle<DoYouLikeItPopup>(AskWhetherSheLikesIt);
            else
                AskWhetherSheLikesIt();
        }
        // Stars that nobody would ever see are not worth an interruption.
        if (question != RatingQuestion.HowManyStars || BuildConfig.Instance.ReviewUrl == "")
            return;
        EventBus<ReportEvents.RateUsPopupShown>.Raise(new(tasks));
        // At once if the player has just said that she likes the game.
        RatingPopupOpener
            .OpenWhenIdle<ReviewPopup>(popup => popup.Initialize(tasks), isAfterYesAnswer ? 0 : RatingPopupOpener.DelaySeconds)
            .FireAndForget();

        void AskWhetherSheLikesIt() => RatingPopupOpener.OpenWhenIdle<DoYouLikeItPopup>(popup => popup.Initialize(tasks)).FireAndForget();
    }

    /// <param name="answer">1 if she likes the game, else -1.</param>
    public void SaveAnswerAndContinue(int completedTaskCount, int answer)
    {
        Player.ReviewPrePopupAnswer = answer;
        SaveBoard();
        OpenRatingPopupIfDue(isAfterYesAnswer: true);
        // An answer counts as one more time that the player was asked.
        EventBus<ReportEvents.RateUsPopupShown>.Raise(new(completedTaskCount));
    }

    public void OnEvent(RewardsShowEvents.RewardsShowOpened e) => CloseRatingPopup();

    public void OnEvent(CanvasEvents.TutorialScreenChanged e)
    {
        if (e.IsTutorialActive)
            CloseRatingPopup();
    }

    /// <summary>Rewards and lessons don't wait behind a question; it comes again after the next task.</summary>
    private static void CloseRatingPopup() => PopupManager.Close<DoYouLikeItPopup>();

    private static RatingQuestion GetDueQuestion(BoardEntity player, int completedTaskCount)
    {
        var last = player.LastReviewShownTaskNo;
        return completedTaskCount switch
        {
            < TasksBeforeFirstQuestion => RatingQuestion.None,
            _ when player.ReviewRequestCount >= MaxReviewRequests => RatingQuestion.None,
            < TasksBeforeFirstReview when last > 0 => RatingQuestion.None,
            < TasksBeforeFirstReview when player.ReviewPrePopupShownCount == 0 => RatingQuestion.DoYouLikeIt,
            < TasksBeforeFirstReview => player.ReviewPrePopupAnswer == 1 ? RatingQuestion.HowManyStars : RatingQuestion.None,
            < TasksBetweenLaterReviews => last < TasksBeforeFirstReview ? RatingQuestion.HowManyStars : RatingQuestion.None,
            _ => last < TasksBetweenLaterReviews || completedTaskCount >= last + TasksBetweenLaterReviews
                ? RatingQuestion.HowManyStars
                : RatingQuestion.None,
        };
    }
}
