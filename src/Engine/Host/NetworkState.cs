using System.Net.NetworkInformation;

namespace Engine;

/// <summary>Keeps <see cref="Device.IsOnline"/> as the system has it, without asking in every frame.</summary>
internal static class NetworkState
{
    private static bool _isFollowed;

    public static void Follow()
    {
        if (_isFollowed)
            return;
        _isFollowed = true;
        Task.Run(Ask);
    }

    internal static void Hear(object? system, NetworkAvailabilityEventArgs change) => Device.IsOnline = change.IsAvailable;

    // The first question takes as long as several frames.
    private static void Ask()
    {
        try
        {
            NetworkChange.NetworkAvailabilityChanged += Hear;
            Device.IsOnline = NetworkInterface.GetIsNetworkAvailable();
        }
        catch (Exception failure) when (failure is NetworkInformationException or PlatformNotSupportedException)
        {
            // Then every request finds out by itself.
            Log.Warning($"The system does not tell whether it is online: {failure.Message}");
        }
    }
}
