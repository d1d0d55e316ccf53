// Changes the players, mail and accounts of the local server.
public sealed partial class DebugOptions
{
    private const string LocalServerGroup = "81 - Town";

    /// <summary>The user id that is used when an account is linked in the settings.</summary>
    [Option("23-SocialLogin")]
    public string SetSocialLoginPlatformUserID
    {
        get => Settings.Get(AccountController.DeveloperIdSetting);
        set => Settings.OverriddenValues[AccountController.DeveloperIdSetting] = value;
    }

    [Option(LocalServerGroup)]
    public int TownDays { get; set; } = 30;

    [Option(LocalServerGroup)]
    public int DoneTasks { get; set; } = 13;

    [Option(LocalServerGroup)]
    public void AgeTown() => LeaderboardCheats.AgeTown(TownDays);

    [Option(LocalServerGroup)]
    public void PostLetter() => InboxCheats.PostLetter();

    [Option(LocalServerGroup)]
    public void SetDoneTasks() => RatingCheats.SetDoneTasks(DoneTasks);
}
