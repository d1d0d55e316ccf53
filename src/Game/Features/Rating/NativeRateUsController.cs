namespace RibbonRoom;

/// <summary>
/// Decides after each task whether to ask, by the number of tasks done: their own numbers jump once they are generated.
/// What the player never got to answer wasn't asked.
/// </summary>
public sealed class NativeRateUsController
    : FeatureHandlerBase,
        IEventReceiver<RewardsShowAreaEvent.Opened>,
        IEventReceiver<CanvasEvent.TutorialScreenStatusChange>
{
    private const int MostReviews = 3,
        FirstQuestion = 13,
        FirstReview = 60,
        LaterReviews = 100;

    private enum Question
    {
        None,

        /// <summary>Only who likes the game is asked for stars.</summary>
        DoYouLikeIt,
        HowManyStars,
    }

    public override bool IsActive => IsInitialized;

    public static NativeRateUsController? Current => CurrentGame.Features?.GetHandler<NativeRateUsController>();

    private static BoardEntity Player => CurrentGame.Player!;

    public override void Initialize()
    {
        ID = FeatureIDs.Rating;
        IsInitialized = true;
    }

    /// <summary>A task has been done, or the player has just said that she likes the game.</summary>
    public void AskIfDue(bool isAfterPrePopup = false, bool enqueue = false)
    {
        if (!Device.IsOnline || TutorialController.Instance.IsActiveTutorialExists())
            return;
        var tasks = Player.BoardTask.GetTotalCompletedTaskCount();
        var question = Due(Player, tasks);
        if (question == Question.DoYouLikeIt)
        {
            if (enqueue)
                PopupManager.OpenLater<RateUsPopup>(AskWhetherSheLikesIt);
            else
                AskWhetherSheLikesIt();
        }
        // Stars that nobody would ever see are not worth an interruption.
        if (question != Question.HowManyStars || BuildConfig.Instance.ReviewUrl == "")
            return;
        EventBus<ReportEvent.RateUsPopupShown>.Raise(new(tasks));
        // At once if the player has just said that she likes the game.
        RatingPrompt.Ask<ReviewPopup>(popup => popup.Initialize(tasks), isAfterPrePopup ? 0 : RatingPrompt.Delay).Forget();

        void AskWhetherSheLikesIt() => RatingPrompt.Ask<RateUsPopup>(popup => popup.Initialize(tasks)).Forget();
    }

    /// <param name="answer">1 if she likes the game, else -1.</param>
    public void TakeAnswer(int tasks, int answer)
    {
        Player.ReviewPrePopupAnswer = answer;
        SaveBoard();
        AskIfDue(isAfterPrePopup: true);
        // An answer counts as one more time that the player was asked.
        EventBus<ReportEvent.RateUsPopupShown>.Raise(new(tasks));
    }

    public void OnEvent(RewardsShowAreaEvent.Opened e) => Postpone();

    public void OnEvent(CanvasEvent.TutorialScreenStatusChange e)
    {
        if (e.IsTutorialActive)
            Postpone();
    }

    /// <summary>Rewards and lessons don't wait behind a question; it comes again after the next task.</summary>
    private static void Postpone() => PopupManager.Close<RateUsPopup>();

    private static Question Due(BoardEntity player, int tasks)
    {
        var last = player.LastReviewShownTaskNo;
        return tasks switch
        {
            < FirstQuestion => Question.None,
            _ when player.ReviewRequestCount >= MostReviews => Question.None,
            < FirstReview when last > 0 => Question.None,
            < FirstReview when player.ReviewPrePopupShownCount == 0 => Question.DoYouLikeIt,
            < FirstReview => player.ReviewPrePopupAnswer == 1 ? Question.HowManyStars : Question.None,
            < LaterReviews => last < FirstReview ? Question.HowManyStars : Question.None,
            _ => last < LaterReviews || tasks >= last + LaterReviews ? Question.HowManyStars : Question.None,
        };
    }
}
