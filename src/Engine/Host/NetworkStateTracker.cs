using System.Net.NetworkInformation;

namespace Engine;

/// <summary>
/// Updates <see cref="Device.IsOnline"/> when the system reports a change, so that it need not be checked in every frame.
/// </summary>
internal static class NetworkStateTracker
{
    private static bool _isTracking;

    public static void StartTracking()
    {
        if (_isTracking)
            return;
        _isTracking = true;
        Task.Run(ReadInitialState);
    }

    internal static void OnAvailabilityChanged(object? system, NetworkAvailabilityEventArgs change) => Device.IsOnline = change.IsAvailable;

    // Reads the first state on another thread, because this takes as long as several frames.
    private static void ReadInitialState()
    {
        try
        {
            NetworkChange.NetworkAvailabilityChanged += OnAvailabilityChanged;
            Device.IsOnline = NetworkInterface.GetIsNetworkAvailable();
        }
        catch (Exception failure) when (failure is NetworkInformationException or PlatformNotSupportedException)
        {
            // Without reports from the system, the game only notices a missing network when a request fails.
            Log.Warning($"The system does not report whether it is online: {failure.Message}");
        }
    }
}
