namespace RibbonRoom;

/// <summary>Asks whether the player likes the game. It counts once she has closed it herself.</summary>
public sealed class RateUsPopup : BasePopup
{
    private int _tasks,
        _answer = -1;

    public override string GetName() => "rate_us";

    public void Initialize(int tasks)
    {
        _tasks = tasks;
        CurrentGame.ShownBoard!.RevertDraggingBoardItems();
    }

    public void OnYesButtonClick() => Answer(1);

    public void OnNoButtonClick() => Answer(-1);

    public override void ClosePopupClick()
    {
        CurrentGame.Player!.ReviewPrePopupShownCount++;
        EventBusRaiser.SaveBoard();
        EventBus<ReportEvent.RateUsPrePopupShown>.Raise(new(_tasks, _answer));
        Close();
    }

    private void Answer(int answer)
    {
        _answer = answer;
        ClosePopupClick();
        NativeRateUsController.Current?.TakeAnswer(_tasks, answer);
    }
}
