namespace RibbonRoom;

/// <summary>The field in which the player reads and changes her nickname.</summary>
public sealed class NicknameField : Component
{
    public TextField TextField = null!;

    private (string Name, Task<bool> IsSaved) _pendingRename = ("", Task.FromResult(true));

    private static LeaderboardController LeaderboardController => MasterController.Instance.LeaderboardController;

    private static string CurrentName =>
        LeaderboardController.HasTemporaryName
            ? Localizer.GetText("key_temp_leaderboard_name")
            : LeaderboardController.LeaderboardEntity.display_name;

    public void Initialize()
    {
        TextField.MaxLength = Nickname.MaxLength;
        TextField.EditStarted += OnEditBegan;
        // Another button ends the edit as well, but then she has turned to something else.
        TextField.EditEnded += _ =>
        {
            if (Keyboard.WasPressed(Key.Enter, this))
                SaveOrKeepEditing().FireAndForget();
            else
                SubmitName().FireAndForget();
        };
        TextField.Text = CurrentName;
    }

    /// <summary>As <see cref="SubmitName"/>, and whoever is refused types on.</summary>
    public async Task<bool> SaveOrKeepEditing()
    {
        var isSaved = await SubmitName();
        if (!isSaved && !IsDestroyed)
            TextField.StartEdit();
        return isSaved;
    }

    /// <summary>Makes what stands in the field her name. Where that can't be, it stays there, and she is told why.</summary>
    /// <returns>Whether it is her name now.</returns>
    private Task<bool> SubmitName()
    {
        if (TextField.Text == "" && LeaderboardController.HasTemporaryName)
            TextField.Text = CurrentName;
        var name = TextField.Text;
        if (name == CurrentName)
            return Task.FromResult(true);
        var errorKey = Nickname.FindErrorKey(name);
        if (errorKey != null)
        {
            ShowNameError(errorKey).FireAndForget();
            return Task.FromResult(false);
        }
        // The click that saves has ended the edit already.
        var isAlreadyRequested = _pendingRename.Name == name && !_pendingRename.IsSaved.IsCompleted;
        if (!isAlreadyRequested)
            _pendingRename = (name, RequestRename(name));
        return _pendingRename.IsSaved;
    }

    private void OnEditBegan()
    {
        if (LeaderboardController.HasTemporaryName && TextField.Text == CurrentName)
            TextField.Text = "";
    }

    private async Task<bool> RequestRename(string name)
    {
        var result = await LeaderboardController.UpdateUserName(name);
        if (result.ErrorTextKey != null)
            ShowNameError(result.ErrorTextKey).FireAndForget();
        else if (!IsDestroyed)
        {
            // It may have been refused before, for want of a connection.
            TextField.Node.GetComponentInChildren<TooltipPanel>()!.Close();
            Nickname.ShowCenteredToast("key_successfully_changed");
        }
        return result.IsSuccess;
    }

    private async Task ShowNameError(string errorKey)
    {
        if (!IsDestroyed)
            Nickname.ShowErrorBelowField(errorKey, TextField);
        // The click that ended the edit may have closed the popup.
        await Async.WaitForNextFrame();
        if (IsDestroyed)
            Nickname.ShowCenteredToast(errorKey);
    }
}
