namespace RibbonRoom;

/// <summary>The field in which the player reads and changes her nickname.</summary>
public sealed class NicknameField : Component
{
    public TextField TextField = null!;

    private (string Name, Task<bool> Answer) _pendingRename = ("", Task.FromResult(true));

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
        TextField.EditEnded += _ => (Keyboard.WasPressed(Key.Enter, this) ? SaveOrKeepEditing() : SubmitName()).FireAndForget();
        TextField.Text = CurrentName;
    }

    /// <summary>As <see cref="SubmitName"/>, and whoever is refused types on.</summary>
    public async Task<bool> SaveOrKeepEditing()
    {
        var isHers = await SubmitName();
        if (!isHers && !IsDestroyed)
            TextField.StartEdit();
        return isHers;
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
        if (Nickname.FindErrorKey(name) is { } fault)
        {
            ShowNameError(fault).FireAndForget();
            return Task.FromResult(false);
        }
        // The click that saves has ended the edit already.
        if (_pendingRename.Name != name || _pendingRename.Answer.IsCompleted)
            _pendingRename = (name, RequestRename(name));
        return _pendingRename.Answer;
    }

    private void OnEditBegan()
    {
        if (LeaderboardController.HasTemporaryName && TextField.Text == CurrentName)
            TextField.Text = "";
    }

    private async Task<bool> RequestRename(string name)
    {
        var result = await LeaderboardController.UpdateUserName(name);
        if (result.ErrorTextKey is { } fault)
            ShowNameError(fault).FireAndForget();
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
