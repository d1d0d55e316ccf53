/*
 * Takes a nickname, checks it locally and then sends it to the backend. The done button and the
 * Enter key both lead to OnDoneClicked, which starts either SaveName or ShowNameError. Any error
 * puts the player back into the field, and only success or the close button ends the popup.
 * Initialize must supply the account controller first.
 */
namespace RibbonRoom;

/// <summary>Asks the player once to replace the temporary nickname.</summary>
public sealed class ChangeNamePopup : BasePopup
{
    public TextField NameField = null!;

    private BackendAccountController _backendAccount = null!;

    public override string GetNameForAnalytics() => "change_name";

    public void Initialize(BackendAccountController backendAccount)
    {
        _backendAccount = backendAccount;
        NameField.StartEdit();
    }

    public void OnDoneClicked()
    {
        // Spaces around the name are dropped before the check, so " Ann " is sent as "Ann".
        var name = NameField.Text.Trim();
        var errorKey = NicknameValidator.FindErrorTextKey(name);
        if (errorKey != null)
            ShowNameError(errorKey).FireAndForget();
        else
            SaveName(name).FireAndForget();
    }

    protected override void UpdateEveryFrame()
    {
        base.UpdateEveryFrame();
        if (Keyboard.WasPressed(Key.Enter, this) && !Pointer.IsBlocked)
            OnDoneClicked();
    }

    private async Task SaveName(string name)
    {
        using var inputBlock = InputBlocker.Block(this);
        var result = await BackendRequestRunner.ShowSpinnerDuringRequest(_backendAccount.ChangePlayerName(name));
        // The popup may have been destroyed during the request, and its field must not be used
        // then.
        if (IsDestroyed)
            return;
        if (result.ErrorTextKey != null)
        {
            await ShowNameError(result.ErrorTextKey);
            return;
        }
        NicknameValidator.ShowCenteredToast("key_successfully_changed");
        // Calls Close directly, because OnCloseClicked would also tell the account controller to
        // stop asking.
        Close();
    }

    private async Task ShowNameError(string errorKey)
    {
        NicknameValidator.ShowErrorBelowField(errorKey, NameField);
        // The Enter key that confirmed the rejected name could otherwise end the new edit at once.
        await Async.WaitForNextFrame(DestroyToken);
        NameField.StartEdit();
    }

    public override void OnCloseClicked()
    {
        _backendAccount.StopAskingForPlayerName();
        Close();
    }
}
