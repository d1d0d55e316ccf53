// The town's people, its post and its accounts.
public sealed partial class DebugOptions
{
    private const string Town = "81 - Town";

    /// <summary>Who links an account in the settings is this one there.</summary>
    [Option("23-SocialLogin")]
    public string SetSocialLoginPlatformUserID
    {
        get => Settings.Get(AccountController.DeveloperIdSetting);
        set => Settings.Overrides[AccountController.DeveloperIdSetting] = value;
    }

    [Option(Town)]
    public int TownDays { get; set; } = 30;

    [Option(Town)]
    public int DoneTasks { get; set; } = 13;

    [Option(Town)]
    public void AgeTown() => LeaderboardCheats.AgeTown(TownDays);

    [Option(Town)]
    public void PostLetter() => InboxCheats.PostLetter();

    [Option(Town)]
    public void SetDoneTasks() => RatingCheats.SetDoneTasks(DoneTasks);
}
