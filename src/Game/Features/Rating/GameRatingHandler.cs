namespace RibbonRoom;

/// <summary>
/// Decides after each task whether to ask for a rating. This depends on the number of completed tasks, not on the task's id, because ids
/// are not consecutive. A question that was closed automatically does not count as asked.
/// </summary>
public sealed class GameRatingHandler
    : FeatureHandlerBase,
        IEventReceiver<RewardPresentationEvents.RewardPresentationOpened>,
        IEventReceiver<ScreenEvents.TutorialStepStartedOrEnded>
{
    private const int MaxReviewRequests = 3,
        TasksBeforeLikeQuestion = 13,
        TasksBeforeFirstReviewRequest = 60,
        TasksBeforeSecondReviewRequest = 100,
        TasksBetweenReviewRequests = 100;

    private enum RatingPromptKind
    {
        None,

        /// <summary>Players who answer that they like the game are asked for stars next.</summary>
        DoYouLikeIt,
        HowManyStars,
    }

    private readonly GameRatingPopupOpener _popupOpener = new();

    public override bool IsActive => IsAvailable;

    /// <summary>True if the player can publish a rating.</summary>
    public static bool HasReviewPage => BuildConfig.Instance.ReviewUrl != "";

    public static GameRatingHandler? Current => CurrentGame.Features?.GetHandler<GameRatingHandler>();

    private static PlayerSave Player => CurrentGame.Player!;

    public override void Initialize()
    {
        ID = FeatureIDs.GameRating;
        IsAvailable = true;
    }

    /// <summary>Opens the rating popup that is due after a task, or after the answer that the player likes the game.</summary>
    public void OpenRatingPopupIfDue(bool isAfterYesAnswer = false, bool waitsForOtherPopups = false)
    {
        if (!Device.IsOnline || Tutorials.ActiveStep != null)
            return;
        var completedTaskCount = Player.BoardTask.GetCompletedTaskCountOfAllTypes();
        var question = GetDueRatingPrompt(Player, completedTaskCount);
        if (question == RatingPromptKind.DoYouLikeIt)
            AskWhetherPlayerLikesGame(completedTaskCount, waitsForOtherPopups);
        // Without the URL of a review page, the player could not publish the rating, so the game does not ask for stars.
        if (question == RatingPromptKind.HowManyStars && HasReviewPage)
            AskForStarRating(completedTaskCount, isAfterYesAnswer);
    }

    private void AskWhetherPlayerLikesGame(int completedTaskCount, bool waitsForOtherPopups)
    {
        if (waitsForOtherPopups)
            PopupManager.OpenWhenIdle<DoYouLikeTheGamePopup>(OpenPopup);
        else
            OpenPopup();

        void OpenPopup() =>
            _popupOpener
                .OpenPopupWhenIdle<DoYouLikeTheGamePopup>(
                    isStillDue: () => GetDueRatingPrompt(Player, completedTaskCount) == RatingPromptKind.DoYouLikeIt,
                    popup => popup.Initialize(completedTaskCount)
                )
                .FireAndForget();
    }

    private void AskForStarRating(int completedTaskCount, bool isAfterYesAnswer) =>
        _popupOpener
            .OpenPopupWhenIdle<RateUsPopup>(
                isStillDue: () => GetDueRatingPrompt(Player, completedTaskCount) == RatingPromptKind.HowManyStars,
                popup => popup.Initialize(completedTaskCount),
                isReplyToPlayer: isAfterYesAnswer
            )
            .FireAndForget();

    /// <param name="answerCode">1 if the player likes the game, otherwise -1.</param>
    public void SaveLikeAnswerAndOpenDuePopup(int completedTaskCount, int answerCode)
    {
        Player.ReviewPrePopupAnswer = answerCode;
        SavePlayerData();
        OpenRatingPopupIfDue(isAfterYesAnswer: true);
        EventBus<AnalyticsEvents.RateUsPopupShown>.Raise(new(completedTaskCount));
    }

    public void OnEvent(RewardPresentationEvents.RewardPresentationOpened e) => CloseOpenRatingPopup();

    public void OnEvent(ScreenEvents.TutorialStepStartedOrEnded e)
    {
        if (e.IsTutorialActive)
            CloseOpenRatingPopup();
    }

    /// <summary>Closes the question when rewards or a tutorial appear.</summary>
    private static void CloseOpenRatingPopup() => PopupManager.Close<DoYouLikeTheGamePopup>();

    private static RatingPromptKind GetDueRatingPrompt(PlayerSave player, int completedTaskCount)
    {
        if (completedTaskCount < TasksBeforeLikeQuestion || player.ReviewRequestCount >= MaxReviewRequests)
            return RatingPromptKind.None;

        if (completedTaskCount < TasksBeforeFirstReviewRequest)
            return GetRatingPromptForNewPlayer(player);
        var lastReviewAt = player.LastReviewShownTaskNo;
        var reviewMilestone =
            completedTaskCount < TasksBeforeSecondReviewRequest ? TasksBeforeFirstReviewRequest : TasksBeforeSecondReviewRequest;
        var wasAskedSinceMilestone = lastReviewAt >= reviewMilestone;
        if (!wasAskedSinceMilestone)
            return RatingPromptKind.HowManyStars;
        var isWaitOver = completedTaskCount >= lastReviewAt + TasksBetweenReviewRequests;
        return isWaitOver ? RatingPromptKind.HowManyStars : RatingPromptKind.None;
    }

    private static RatingPromptKind GetRatingPromptForNewPlayer(PlayerSave player)
    {
        var wasAskedForStars = player.LastReviewShownTaskNo > 0;
        if (wasAskedForStars)
            return RatingPromptKind.None;
        if (player.ReviewPrePopupShownCount == 0)
            return RatingPromptKind.DoYouLikeIt;
        var likesGame = player.ReviewPrePopupAnswer == 1;
        return likesGame ? RatingPromptKind.HowManyStars : RatingPromptKind.None;
    }
}
