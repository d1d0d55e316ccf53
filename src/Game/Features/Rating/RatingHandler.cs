namespace RibbonRoom;

/// <summary>
/// Decides after each task whether to ask for a rating. This depends on the count of completed tasks. Task numbers are not suitable,
/// because they jump once tasks are generated. A question that was closed automatically does not count as asked.
/// </summary>
public sealed class RatingHandler
    : FeatureHandlerBase,
        IEventReceiver<RewardsShowEvents.RewardsShowOpened>,
        IEventReceiver<CanvasEvents.TutorialScreenChanged>
{
    private const int MaxReviewRequests = 3,
        TasksBeforeFirstQuestion = 13,
        TasksBeforeFirstReview = 60,
        TasksBeforeSecondReview = 100,
        TasksBetweenLaterReviews = 100;

    private enum RatingQuestion
    {
        None,

        /// <summary>Players who answer that they like the game are asked for stars next.</summary>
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

    /// <summary>
    /// Opens the rating popup that is due. Called after a task, and after the player has answered that they like the game.
    /// </summary>
    public void OpenRatingPopupIfDue(bool isAfterYesAnswer = false, bool waitsForOtherPopups = false)
    {
        if (!Device.IsOnline || TutorialController.Instance.HasActiveStep())
            return;
        var completedTaskCount = Player.BoardTask.GetTotalCompletedTaskCount();
        var question = GetDueQuestion(Player, completedTaskCount);
        if (question == RatingQuestion.DoYouLikeIt)
            AskWhetherPlayerLikesGame(completedTaskCount, waitsForOtherPopups);
        // Without a review page nobody would see the stars, so the player is not asked for them.
        if (question == RatingQuestion.HowManyStars && BuildConfig.Instance.ReviewUrl != "")
            AskForStarRating(completedTaskCount, isAfterYesAnswer);
    }

    private static void AskWhetherPlayerLikesGame(int completedTaskCount, bool waitsForOtherPopups)
    {
        if (waitsForOtherPopups)
            PopupManager.OpenWhenIdle<DoYouLikeItPopup>(OpenPopup);
        else
            OpenPopup();

        void OpenPopup() =>
            RatingPopupOpener.OpenPopupWhenIdle<DoYouLikeItPopup>(popup => popup.Initialize(completedTaskCount)).FireAndForget();
    }

    private static void AskForStarRating(int completedTaskCount, bool isAfterYesAnswer)
    {
        EventBus<ReportEvents.RateUsPopupShown>.Raise(new(completedTaskCount));
        // Opens without a delay if the player has just answered that they like the game.
        var delaySeconds = isAfterYesAnswer ? 0 : RatingPopupOpener.PopupDelaySeconds;
        RatingPopupOpener.OpenPopupWhenIdle<ReviewPopup>(popup => popup.Initialize(completedTaskCount), delaySeconds).FireAndForget();
    }

    /// <param name="answer">1 if the player likes the game, otherwise -1.</param>
    public void SaveAnswerAndContinue(int completedTaskCount, int answer)
    {
        Player.ReviewPrePopupAnswer = answer;
        SaveBoard();
        OpenRatingPopupIfDue(isAfterYesAnswer: true);
        // The analytics report counts the answer as a further popup.
        EventBus<ReportEvents.RateUsPopupShown>.Raise(new(completedTaskCount));
    }

    public void OnEvent(RewardsShowEvents.RewardsShowOpened e) => CloseRatingPopup();

    public void OnEvent(CanvasEvents.TutorialScreenChanged e)
    {
        if (e.IsTutorialActive)
            CloseRatingPopup();
    }

    /// <summary>Closes the question when rewards or a tutorial appear. The player is asked again after the next task.</summary>
    private static void CloseRatingPopup() => PopupManager.Close<DoYouLikeItPopup>();

    private static RatingQuestion GetDueQuestion(BoardEntity player, int completedTaskCount)
    {
        if (completedTaskCount < TasksBeforeFirstQuestion || player.ReviewRequestCount >= MaxReviewRequests)
            return RatingQuestion.None;

        if (completedTaskCount < TasksBeforeFirstReview)
            return GetQuestionForNewPlayer(player);
        var lastReviewAt = player.LastReviewShownTaskNo;
        var reviewMilestone = completedTaskCount < TasksBeforeSecondReview ? TasksBeforeFirstReview : TasksBeforeSecondReview;
        var wasAskedSinceMilestone = lastReviewAt >= reviewMilestone;
        if (!wasAskedSinceMilestone)
            return RatingQuestion.HowManyStars;
        var isWaitOver = completedTaskCount >= lastReviewAt + TasksBetweenLaterReviews;
        return isWaitOver ? RatingQuestion.HowManyStars : RatingQuestion.None;
    }

    private static RatingQuestion GetQuestionForNewPlayer(BoardEntity player)
    {
        var wasAskedForStars = player.LastReviewShownTaskNo > 0;
        if (wasAskedForStars)
            return RatingQuestion.None;
        if (player.ReviewPrePopupShownCount == 0)
            return RatingQuestion.DoYouLikeIt;
        var likesGame = player.ReviewPrePopupAnswer == 1;
        return likesGame ? RatingQuestion.HowManyStars : RatingQuestion.None;
    }
}
