namespace RibbonRoom;

/// <summary>The field that shows the player's nickname and lets the player change it.</summary>
public sealed class NicknameField : Component
{
    public TextField TextField = null!;

    private (string Name, Task<bool> Request) _lastRename = ("", Task.FromResult(true));

    private static BackendAccountController BackendAccount => GameRoot.Instance.BackendAccountController;

    private static string CurrentNickname =>
        BackendAccount.HasTemporaryPlayerName
            ? Localizer.GetText("key_temp_leaderboard_name")
            : BackendAccount.LeaderboardEntity.display_name;

    public void Initialize()
    {
        TextField.MaxLength = NicknameValidator.MaxLength;
        TextField.EditStarted += OnEditStarted;
        // If the name is rejected, the edit continues only after the Enter key, not after a click elsewhere.
        TextField.EditEnded += _ =>
        {
            if (Keyboard.WasPressed(Key.Enter, this))
                SaveNameOrKeepEditing().FireAndForget();
            else
                TrySaveName().FireAndForget();
        };
        TextField.Text = CurrentNickname;
    }

    /// <summary>Like <see cref="TrySaveName"/>, but continues the edit if the name is rejected.</summary>
    public async Task<bool> SaveNameOrKeepEditing()
    {
        var isSaved = await TrySaveName();
        if (!isSaved && !IsDestroyed)
            TextField.StartEdit();
        return isSaved;
    }

    /// <summary>Saves the text in the field as the player's nickname. If that fails, the text stays, and the reason is shown.</summary>
    /// <returns>True if the text is the player's nickname now.</returns>
    private Task<bool> TrySaveName()
    {
        RestoreTemporaryNameIfFieldIsEmpty();
        var name = TextField.Text;
        if (name == CurrentNickname)
            return Task.FromResult(true);
        var errorKey = NicknameValidator.FindErrorTextKey(name);
        if (errorKey != null)
        {
            ShowNameError(errorKey).FireAndForget();
            return Task.FromResult(false);
        }
        // The click on the save button has already ended the edit, which has sent a request for the new name. A second request is not
        // needed.
        var isAlreadyRequested = _lastRename.Name == name && !_lastRename.Request.IsCompleted;
        if (!isAlreadyRequested)
            _lastRename = (name, RequestRename(name));
        return _lastRename.Request;
    }

    private void OnEditStarted()
    {
        if (BackendAccount.HasTemporaryPlayerName && TextField.Text == CurrentNickname)
            TextField.Text = "";
    }

    private void RestoreTemporaryNameIfFieldIsEmpty()
    {
        if (TextField.Text == "" && BackendAccount.HasTemporaryPlayerName)
            TextField.Text = CurrentNickname;
    }

    private async Task<bool> RequestRename(string name)
    {
        var result = await BackendAccount.ChangePlayerName(name);
        if (result.ErrorTextKey != null)
            ShowNameError(result.ErrorTextKey).FireAndForget();
        else if (!IsDestroyed)
        {
            // Closes the error message of an earlier attempt.
            TextField.Node.GetComponentInChildren<TooltipPanel>()!.Close();
            NicknameValidator.ShowCenteredToast("key_successfully_changed");
        }
        return result.IsSuccess;
    }

    private async Task ShowNameError(string errorKey)
    {
        if (!IsDestroyed)
            NicknameValidator.ShowErrorBelowField(errorKey, TextField);
        // If the click that ended the edit has also closed the popup, the error is shown as a toast.
        await Async.WaitForNextFrame();
        if (IsDestroyed)
            NicknameValidator.ShowCenteredToast(errorKey);
    }
}
