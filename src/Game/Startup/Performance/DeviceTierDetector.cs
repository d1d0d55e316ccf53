namespace RibbonRoom;

/// <summary>Rates the performance of the device. Rules in the remote configuration can select players by this rating.</summary>
public static class DeviceTierDetector
{
    private const int DesktopDeviceScore = 15;

    public static int GetDeviceScore() => DesktopDeviceScore;

    /// <summary>Returns 1 for a low tier, 2 for medium and 3 for high.</summary>
    public static int GetDeviceTier(int score) =>
        score switch
        {
            < 6 => 1,
            <= 13 => 2,
            _ => 3,
        };
}
