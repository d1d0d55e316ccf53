namespace RibbonRoom;

/// <summary>The field in which the player reads and changes her nickname.</summary>
public sealed class UserNameInputFieldController : Component
{
    public TextField UserNameInputField = null!;

    private (string Name, Task<bool> Answer) _asked = ("", Task.FromResult(true));

    private static LeaderboardController Leaderboard => MasterController.Instance.LeaderboardController;

    private static string ShownName =>
        Leaderboard.HasTemporaryName ? Localizer.Text("key_temp_leaderboard_name") : Leaderboard.LeaderboardEntity.display_name;

    public void Initialize()
    {
        UserNameInputField.MaxLength = Nickname.MaxLength;
        UserNameInputField.EditBegan += OnBeginEdit;
        // Another button ends the edit as well, but then she has turned to something else.
        UserNameInputField.EditEnded += _ => (Keyboard.WentDown(Key.Enter, this) ? Save() : Submit()).Forget();
        UserNameInputField.Text = ShownName;
    }

    /// <summary>As <see cref="Submit"/>, and whoever is refused types on.</summary>
    public async Task<bool> Save()
    {
        var isHers = await Submit();
        if (!isHers && !IsDestroyed)
            UserNameInputField.BeginEdit();
        return isHers;
    }

    /// <summary>Makes what stands in the field her name. Where that can't be, it stays there, and she is told why.</summary>
    /// <returns>Whether it is her name now.</returns>
    private Task<bool> Submit()
    {
        if (UserNameInputField.Text == "" && Leaderboard.HasTemporaryName)
            UserNameInputField.Text = ShownName;
        var name = UserNameInputField.Text;
        if (name == ShownName)
            return Task.FromResult(true);
        if (Nickname.Fault(name) is { } fault)
        {
            Refuse(fault).Forget();
            return Task.FromResult(false);
        }
        // The click that saves has ended the edit already.
        if (_asked.Name != name || _asked.Answer.IsCompleted)
            _asked = (name, Rename(name));
        return _asked.Answer;
    }

    private void OnBeginEdit()
    {
        if (Leaderboard.HasTemporaryName && UserNameInputField.Text == ShownName)
            UserNameInputField.Text = "";
    }

    private async Task<bool> Rename(string name)
    {
        var result = await Leaderboard.UpdateUserName(name);
        if (result.FaultKey is { } fault)
            Refuse(fault).Forget();
        else if (!IsDestroyed)
        {
            // It may have been refused before, for want of a connection.
            UserNameInputField.Node.GetInChildren<TapBubble>()!.Close();
            Nickname.Tell("key_successfully_changed");
        }
        return result.IsSuccess;
    }

    private async Task Refuse(string fault)
    {
        if (!IsDestroyed)
            Nickname.Refuse(fault, UserNameInputField);
        // The click that ended the edit may have closed the popup.
        await Async.NextFrame();
        if (IsDestroyed)
            Nickname.Tell(fault);
    }
}
