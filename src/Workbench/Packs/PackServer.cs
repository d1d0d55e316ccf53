using System.Net;

namespace Workbench;

/// <summary>Serves a folder on this machine, as any static web server would.</summary>
public sealed class PackServer : IDisposable
{
    private readonly HttpListener _listener = new();
    private readonly string _folder;

    public PackServer(string folder, int port)
    {
        _folder = Path.TrimEndingDirectorySeparator(Path.GetFullPath(folder));
        Url = $"http://127.0.0.1:{port}";
        _listener.Prefixes.Add(Url + "/");
        _listener.Start();
        new Thread(AcceptRequests) { IsBackground = true }.Start();
    }

    public string Url { get; }

    /// <summary>Changes an answer on its way, for tests: given the path and the file's bytes (none without a file), null breaks the line.</summary>
    public Func<string, byte[]?, byte[]?> TransformResponse { get; set; } = (_, bytes) => bytes ?? [];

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
                // The caller has hung up, or the server closes.
            }
        }
    }

    private void RespondTo(HttpListenerContext context)
    {
        var path = context.Request.Url!.AbsolutePath.TrimStart('/');
        var file = Path.GetFullPath(path, _folder);
        var isInFolder = file.StartsWith(_folder + Path.DirectorySeparatorChar, StringComparison.Ordinal);
        var bytes = isInFolder && File.Exists(file) ? File.ReadAllBytes(file) : null;
        var response = TransformResponse(path, bytes);
        if (response == null)
        {
            context.Response.Abort();
            return;
        }
        context.Response.StatusCode = bytes is null ? 404 : 200;
        context.Response.Close(response, willBlock: true);
    }
}
