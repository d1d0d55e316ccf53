// Debug options that change the players, mail and accounts of the local server.
public sealed partial class DebugOptions
{
    private const string LocalServerMenuGroup = "81 - Town";

    /// <summary>The user id that is used when an account is linked in the settings.</summary>
    [Option("23-SocialLogin")]
    public string SetSocialLoginPlatformUserID
    {
        get => AppSettings.Get(AccountLinkController.DeveloperLoginIdSettingName);
        set => AppSettings.SettingOverridesByName[AccountLinkController.DeveloperLoginIdSettingName] = value;
    }

    [Option(LocalServerMenuGroup)]
    public int TownDays { get; set; } = 30;

    [Option(LocalServerMenuGroup)]
    public int DoneTasks { get; set; } = 13;

    [Option(LocalServerMenuGroup)]
    public void AgeTown() => LeaderboardCheats.AgeTown(TownDays);

    [Option(LocalServerMenuGroup)]
    public void PostLetter() => InboxCheats.PostLetter();

    [Option(LocalServerMenuGroup)]
    public void SetDoneTasks() => RatingCheats.SetDoneTasks(DoneTasks);
}
