namespace RibbonRoom;

/// <summary>Asks once for a nickname in place of the temporary one.</summary>
public sealed class ChangeNamePopup : BasePopup
{
    public TextField InputField = null!;

    private LeaderboardController _leaderboardController = null!;

    public override string GetName() => "change_name";

    public void Initialize(LeaderboardController leaderboardController)
    {
        _leaderboardController = leaderboardController;
        InputField.BeginEdit();
    }

    public void DoneClick()
    {
        var name = InputField.Text.Trim();
        if (Nickname.Fault(name) is { } fault)
            Refuse(fault).Forget();
        else
            Rename(name).Forget();
    }

    protected override void UpdateTick()
    {
        base.UpdateTick();
        if (Keyboard.WentDown(Key.Enter, this) && !Pointer.Blocked)
            DoneClick();
    }

    private async Task Rename(string name)
    {
        using var hold = ScreenInput.Hold(this);
        var result = await BackendWaitIndicator.ShowUntil(_leaderboardController.UpdateUserName(name));
        if (IsDestroyed)
            return;
        if (result.FaultKey is { } fault)
        {
            await Refuse(fault);
            return;
        }
        Nickname.Tell("key_successfully_changed");
        Close();
    }

    private async Task Refuse(string fault)
    {
        Nickname.Refuse(fault, InputField);
        // The Enter that was refused may still end the edit in this frame.
        await Async.NextFrame(Life);
        InputField.BeginEdit();
    }

    public override void ClosePopupClick()
    {
        _leaderboardController.KeepName();
        Close();
    }
}
