namespace RibbonRoom;

/// <summary>Asks whether the player likes the game. The question counts as asked only if the player closes the popup.</summary>
public sealed class DoYouLikeItPopup : BasePopup
{
    private int _completedTaskCount,
        _answer = -1;

    public override string GetReportedName() => "rate_us";

    public void Initialize(int completedTaskCount)
    {
        _completedTaskCount = completedTaskCount;
        CurrentGame.ShownBoard!.CancelItemDrags();
    }

    public void OnYesButtonClick() => SubmitAnswer(1);

    public void OnNoButtonClick() => SubmitAnswer(-1);

    public override void OnCloseClicked()
    {
        CurrentGame.Player!.ReviewPrePopupShownCount++;
        EventBusRaiser.SaveBoard();
        EventBus<ReportEvents.RateUsPrePopupShown>.Raise(new(_completedTaskCount, _answer));
        Close();
    }

    private void SubmitAnswer(int answer)
    {
        _answer = answer;
        OnCloseClicked();
        RatingHandler.Current?.SaveAnswerAndContinue(_completedTaskCount, answer);
    }
}
