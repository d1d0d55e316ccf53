using System.Net;
using System.Net.Sockets;

namespace Tests;

/// <summary>Finds a port of this computer on which a test can start a server.</summary>
public static class FreePort
{
    public static int Find()
    {
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        return ((IPEndPoint)listener.LocalEndpoint).Port;
    }
}
