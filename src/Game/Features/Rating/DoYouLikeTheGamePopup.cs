/*
 * Shows the like question and passes the answer to GameRatingHandler, which may open the star
 * rating next. Both buttons run through OnCloseClicked, so an answer is counted, saved and
 * reported just as a plain close is.
 */
namespace RibbonRoom;

/// <summary>Asks whether the player likes the game.</summary>
public sealed class DoYouLikeTheGamePopup : BasePopup
{
    private int _completedTaskCount,
        _selectedAnswerCode = -1;

    public override string GetNameForAnalytics() => "rate_us";

    public void Initialize(int completedTaskCount)
    {
        _completedTaskCount = completedTaskCount;
        CurrentGame.ShownBoard!.CancelItemDrags();
    }

    public void OnYesClicked()
    {
        SubmitAnswer(1);
        // With a review page, the game asks for stars next.
        if (!GameRatingHandler.HasReviewPage)
            CurrentGame.WarningTexts.ShowWithOptions(
                Node.WorldPosition,
                LocalizedTexts.Get("key_rate_thanks"),
                WarningText.Options.Sentence
            );
    }

    public void OnNoClicked() => SubmitAnswer(-1);

    public override void OnCloseClicked()
    {
        CurrentGame.Player!.ReviewPrePopupShownCount++;
        EventRaiser.RequestPlayerDataSave();
        EventBus<AnalyticsEvents.DoYouLikeItPopupClosed>.Raise(new(_completedTaskCount, _selectedAnswerCode));
        Close();
    }

    private void SubmitAnswer(int answerCode)
    {
        _selectedAnswerCode = answerCode;
        // Runs after the answer is set, because the report reads it, and before the handler, which
        // would find the like question still due if the shown count were 0.
        OnCloseClicked();
        GameRatingHandler.Current?.SaveLikeAnswerAndOpenDuePopup(_completedTaskCount, answerCode);
    }
}
