namespace RibbonRoom;

/// <summary>Rates the device for the remote configuration's targeting.</summary>
public static class DeviceTierDetector
{
    private const int DesktopScore = 15;

    public static int GetDeviceScore() => DesktopScore;

    /// <summary>1 is low, 2 medium, 3 high.</summary>
    public static int GetDeviceTier(int score) =>
        score switch
        {
            < 6 => 1,
            <= 13 => 2,
            _ => 3,
        };
}
