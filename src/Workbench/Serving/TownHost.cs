using System.Net;
using System.Text;
using HttpRequest = Engine.HttpRequest;
using HttpResponse = Engine.HttpResponse;

namespace Workbench;

/// <summary>The town behind a socket of this machine. It answers one request after the other.</summary>
public sealed class TownHost : IDisposable
{
    private const int LargestBody = 20_000_000;

    private readonly HttpListener _listener = new();
    private readonly TownServer _town;

    public TownHost(TownServer town, int port)
    {
        (_town, Address) = (town, $"http://127.0.0.1:{port}");
        _listener.Prefixes.Add(Address + "/");
        _listener.Start();
    }

    public string Address { get; }

    /// <summary>Until it is disposed.</summary>
    /// <param name="log">Hears of each request; never of headers or bodies, which hold passwords.</param>
    public void Run(Action<string> log)
    {
        while (_listener.IsListening)
        {
            try
            {
                var context = _listener.GetContext();
                var answer = Answer(context.Request);
                log($"{answer.Status} {context.Request.HttpMethod} {context.Request.Url?.AbsolutePath}");
                (context.Response.StatusCode, context.Response.ContentType) = (answer.Status, "application/json");
                context.Response.Close(Encoding.UTF8.GetBytes(answer.Text), willBlock: true);
            }
            catch (Exception failure) when (failure is HttpListenerException or ObjectDisposedException or IOException)
            {
                // The game has hung up, or the host has been closed.
            }
        }
    }

    public void Dispose() => _listener.Close();

    private HttpResponse Answer(HttpListenerRequest request)
    {
        if (request.ContentLength64 > LargestBody)
            return new(413);
        using var reader = new StreamReader(request.InputStream, Encoding.UTF8);
        var message = new HttpRequest(request.RawUrl ?? "/", request.HttpMethod, request.HasEntityBody ? reader.ReadToEnd() : null)
        {
            Headers = request.Headers.AllKeys.OfType<string>().ToDictionary(name => name, name => request.Headers[name] ?? ""),
        };
        try
        {
            return _town.Answer(message);
        }
        catch (Exception failure)
        {
            Log.Exception(failure);
            return new(500);
        }
    }
}
