namespace RibbonRoom.Meta;

/// <summary>The field in which the player reads and changes her nickname.</summary>
public sealed class UserNameInputFieldController : Component
{
    public TextField UserNameInputField = null!;

    private static LeaderboardController Leaderboard => MasterController.Instance.LeaderboardController;

    public void Initialize()
    {
        UserNameInputField.MaxLength = Nickname.MaxLength;
        UserNameInputField.EditBegan += OnBeginEdit;
        UserNameInputField.EditEnded += OnEndEdit;
        ShowName();
    }

    private void ShowName() =>
        UserNameInputField.Text = Leaderboard.HasTemporaryName
            ? Localizer.Text("key_temp_leaderboard_name")
            : Leaderboard.LeaderboardEntity.display_name;

    private void OnBeginEdit()
    {
        if (Leaderboard.HasTemporaryName)
            UserNameInputField.Text = "";
    }

    private void OnEndEdit(string name)
    {
        var isUnchanged = name == (Leaderboard.HasTemporaryName ? "" : Leaderboard.LeaderboardEntity.display_name);
        if (isUnchanged)
            ShowName();
        else if (Nickname.Fault(name) is { } fault)
        {
            Nickname.Tell(fault);
            ShowName();
        }
        else
            // What she has typed stands there while the town is asked.
            Rename(name).Forget();
    }

    private async Task Rename(string name)
    {
        var result = await Leaderboard.UpdateUserName(name);
        if (IsDestroyed)
            return;
        Nickname.Tell(result.FaultKey ?? "key_successfully_changed");
        if (!UserNameInputField.IsEditing)
            ShowName();
    }
}
