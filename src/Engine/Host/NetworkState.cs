using System.Net.NetworkInformation;

namespace Engine;

/// <summary>Keeps <see cref="Device.IsOnline"/> as the system has it, without asking in every frame.</summary>
internal static class NetworkState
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

    // The first question takes as long as several frames.
    private static void ReadInitialState()
    {
        try
        {
            NetworkChange.NetworkAvailabilityChanged += OnAvailabilityChanged;
            Device.IsOnline = NetworkInterface.GetIsNetworkAvailable();
        }
        catch (Exception failure) when (failure is NetworkInformationException or PlatformNotSupportedException)
        {
            // Then every request finds out by itself.
            Log.Warning($"The system does not report whether it is online: {failure.Message}");
        }
    }
}
