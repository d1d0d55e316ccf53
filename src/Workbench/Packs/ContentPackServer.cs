using System.Net;

namespace Workbench;

/// <summary>Serves a folder on this computer like a static web server.</summary>
public sealed class ContentPackServer : IDisposable
{
    private readonly HttpListener _listener = new();
    private readonly string _servedFolder;

    public ContentPackServer(string folder, int port)
    {
        _servedFolder = Path.TrimEndingDirectorySeparator(Path.GetFullPath(folder));
        Url = $"http://127.0.0.1:{port}";
        _listener.Prefixes.Add(Url + "/");
        _listener.Start();
        new Thread(AcceptRequests) { IsBackground = true }.Start();
    }

    public string Url { get; }

    /// <summary>
    /// Lets tests change responses. The function gets the path of the requested file and its content, or null if the file is missing. If
    /// the function returns null, the connection is aborted.
    /// </summary>
    public Func<string, byte[]?, byte[]?> ResponseTransformer { get; set; } = (_, bytes) => bytes ?? [];

    public void Dispose() => _listener.Close();

    private void AcceptRequests()
    {
        while (_listener.IsListening)
        {
            try
            {
                RespondTo(_listener.GetContext());
            }
            catch (Exception failure) when (failure is HttpListenerException or ObjectDisposedException or InvalidOperationException)
            {
                // The client has disconnected, or the server was closed.
            }
        }
    }

    private void RespondTo(HttpListenerContext context)
    {
        var path = context.Request.Url!.AbsolutePath.TrimStart('/');
        var file = Path.GetFullPath(path, _servedFolder);
        var isInFolder = file.StartsWith(_servedFolder + Path.DirectorySeparatorChar, StringComparison.Ordinal);
        var isFound = isInFolder && File.Exists(file);
        var response = ResponseTransformer(path, isFound ? File.ReadAllBytes(file) : null);
        if (response == null)
        {
            context.Response.Abort();
            return;
        }
        context.Response.StatusCode = isFound ? 200 : 404;
        context.Response.Close(response, willBlock: true);
    }
}
