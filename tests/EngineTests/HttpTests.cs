/*
 * Checks what Http.Send returns for handlers registered in the process, for a real listener on the
 * loopback address, and for addresses where nothing answers. The tests wait for the task with
 * Engine.RunUntilCompleted and then inspect the response, because a failure is expected as a
 * response with IsSuccess false and not as an exception. Tests without a network connection
 * register their server, if they need one, and set Device.IsOnline to false before they send.
 */
namespace Tests.EngineTests;

public sealed class HttpTests : EngineTestBase
{
    /// <summary>
    /// The value sent in the header "X-Login", not the name of a header. The listener repeats it in
    /// its answer.
    /// </summary>
    private const string LoginHeader = "ticket";

    [Fact]
    public void ALocalServerRespondsToRequests()
    {
        Http.AddLocalServer("https://up.example/", request => new HttpResponse(200, $"received {request.Body}"));
        // The server is registered for the root address but receives the request for "/a", so an
        // address covers the paths below it.
        var response = Engine.RunUntilCompleted(Http.Send(new HttpRequest("https://up.example/a", "POST", "hello")));
        Assert.Equal("received hello", response.Text);
    }

    [Fact]
    public void ARequestWithoutAResponseFailsAfterItsTimeout()
    {
        // A server that returns null never responds.
        Http.AddLocalServer("https://hangs.example/", _ => null);
        var response = Engine.RunUntilCompleted(Http.Send(new HttpRequest("https://hangs.example/") { TimeoutSeconds = 2 }));
        Assert.Equal("Request timeout", response.Error);
    }

    [Fact]
    public void ARequestWithAnInvalidUrlFails() =>
        Assert.False(Engine.RunUntilCompleted(Http.Send(new HttpRequest("not a URL"))).IsSuccess);

    [Fact]
    public void ARequestArrivesWithItsMethodHeadersAndText()
    {
        // The accented and Japanese letters arrive intact only if both directions use UTF-8. The
        // expected text also lacks the byte order mark that the server sends, so the client has to
        // remove it.
        var response = SendToLocalHttpListener("here", "PUT", "Café ケーキ");
        Assert.Equal(200, response.StatusCode);
        Assert.Equal($"PUT {LoginHeader} text/plain Café ケーキ", response.Text);
        Assert.True(response.IsSuccess);
        Assert.Null(response.Error);
    }

    [Fact]
    public void ARequestFollowsARedirect()
    {
        var response = SendToLocalHttpListener("moved", "GET");
        Assert.Equal(200, response.StatusCode);
        // The server has received neither a content type nor a text.
        Assert.Equal($"GET {LoginHeader}  ", response.Text);
        Assert.True(response.IsSuccess);
        Assert.Null(response.Error);
    }

    /// <summary>A request with a login must not reach another host, so the sender can forbid redirects.</summary>
    [Fact]
    public void ARequestThatMustNotFollowARedirectFails()
    {
        var response = SendToLocalHttpListener("moved", "GET", followsRedirects: false);
        // The redirect itself is returned as the response, with its status and headers, but it
        // counts as a failure.
        Assert.Equal(302, response.StatusCode);
        Assert.Equal("", response.Text);
        Assert.False(response.IsSuccess);
        Assert.NotNull(response.Error);
    }

    /// <summary>
    /// Starts a server that redirects "moved" to "here", where it returns the method, the login, the content type and the text of the
    /// request.
    /// </summary>
    private HttpResponse SendToLocalHttpListener(string path, string method, string? text = null, bool followsRedirects = true)
    {
        var address = $"http://127.0.0.1:{FreePort.Find()}/";
        using var server = new System.Net.HttpListener();
        server.Prefixes.Add(address);
        server.Start();
        // This accepts only one request. Respond calls it again for the next, which a followed
        // redirect needs.
        server.BeginGetContext(Respond, null);
        var response = Engine.RunUntilCompleted(
            Http.Send(
                new HttpRequest(address + path, method, text)
                {
                    ContentType = "text/plain",
                    Headers = { ["X-Login"] = LoginHeader },
                    FollowsRedirects = followsRedirects,
                    TimeoutSeconds = 60,
                }
            )
        );
        // Respond sets this header before it chooses between redirect and answer, so the check
        // also holds for a redirect that is not followed.
        Assert.Equal("from the server", response.Headers["X-Answer"]);
        return response;

        void Respond(IAsyncResult result)
        {
            // Disposing the listener also ends the pending wait and runs this callback.
            // EndGetContext would then throw on a thread outside the test.
            if (!server.IsListening)
                return;
            var context = server.EndGetContext(result);
            // Waits for the next request before answering this one, so the redirected request
            // finds the server ready.
            server.BeginGetContext(Respond, null);
            var (request, reply) = (context.Request, context.Response);
            reply.Headers["X-Answer"] = "from the server";
            if (request.Url!.AbsolutePath == "/moved")
                reply.Redirect(address + "here");
            else
            {
                var body = new StreamReader(request.InputStream).ReadToEnd();
                // Cuts off a character set, so "text/plain; charset=utf-8" becomes "text/plain". A
                // missing type stays null and is written as an empty text.
                var type = request.ContentType?.Split(';')[0];
                // Some servers begin the text with a byte order mark.
                reply.OutputStream.Write(
                    System.Text.Encoding.UTF8.GetBytes($"\uFEFF{request.HttpMethod} {request.Headers["X-Login"]} {type} {body}")
                );
            }
            // Completes the response in both branches. Without it, the client would wait until its
            // timeout.
            reply.Close();
        }
    }

    /// <summary>Drawing and saving use the same thread pool.</summary>
    [Fact]
    public void RequestsThatWaitForAResponseDoNotBlockThreads()
    {
        const int MoreRequestsThanThreads = 200;
        // Port 0 lets the system choose a free port. The listener never accepts a connection, and
        // its queue has room for all the requests, so they connect and then wait.
        using var serverWithoutResponses = new System.Net.Sockets.TcpListener(System.Net.IPAddress.Loopback, 0);
        serverWithoutResponses.Start(MoreRequestsThanThreads);
        BackgroundJobs.RunsJobsOnCallingThread = false;
        for (var i = 0; i < MoreRequestsThanThreads; i++)
            Http.Send(new HttpRequest($"http://{serverWithoutResponses.LocalEndpoint}/")).FireAndForget();
        using var hasOtherTaskRun = new ManualResetEventSlim();
        // If each waiting request held a thread, this task would be stuck behind them, since the
        // pool adds threads only gradually. The time limit turns that into a failed test.
        Task.Run(hasOtherTaskRun.Set);
        Assert.True(hasOtherTaskRun.Wait(TimeSpan.FromSeconds(8)));
    }

    [Fact]
    public void WithoutANetworkConnectionALocalServerThatWorksOfflineResponds()
    {
        const string Address = "https://here.example/";
        Http.AddLocalServer(Address, _ => new(200), worksOffline: true);
        Device.IsOnline = false;
        var response = Engine.RunUntilCompleted(Http.Send(new HttpRequest(Address)));
        Assert.True(response.IsSuccess);
        Assert.Null(response.Error);
    }

    /// <summary>By default, a local server simulates a remote one, which needs a network connection.</summary>
    [Theory]
    [InlineData("https://far.example/")]
    [InlineData("http://127.0.0.1:2/")]
    public void WithoutANetworkConnectionARemoteServerIsNotReached(string address)
    {
        // The second address belongs to this computer, yet worksOffline: false makes its server
        // count as remote.
        Http.AddLocalServer(address, _ => new(200), worksOffline: false);
        Device.IsOnline = false;
        var response = Engine.RunUntilCompleted(Http.Send(new HttpRequest(address)));
        Assert.False(response.IsSuccess);
        Assert.Contains("No connection", response.Error);
    }

    [Fact]
    public void WithoutANetworkConnectionARequestToThisComputerIsStillSent()
    {
        Device.IsOnline = false;
        var response = Engine.RunUntilCompleted(Http.Send(new HttpRequest("http://127.0.0.1:1/")));
        // No server runs at this address.
        Assert.False(response.IsSuccess);
        // The address in the error comes from a real attempt to connect. A request stopped by the
        // offline check would report "No connection" instead.
        Assert.Contains("(127.0.0.1:1)", response.Error);
    }
}
