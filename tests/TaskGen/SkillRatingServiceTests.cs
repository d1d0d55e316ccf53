/*
 * Checks the exchange with the server that rates a player after each completed level: the signed
 * report, the ratings that come back, the fallback when they do not, and the time that counts as
 * play. Most tests point the game at a test address with SetServerUrl, register a handler that
 * answers for it, send the report and run frames until the answer has been handled. One test
 * answers over a real socket to cover the timeout. The address has to be set before the report is
 * sent.
 */
using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Text;
using Newtonsoft.Json.Linq;
using static Tests.ItemCodes;

namespace Tests.TaskGenTests;

public sealed class SkillRatingServiceTests : GeneratedTaskTestBase
{
    private const string SigningKey = "test-signing-key";
    /// <summary>
    /// The fraction shows that ratings are cut and not rounded: 1234.9 is saved as 1234.
    /// </summary>
    private const string RatingResponseJson = """{"xpRating":1234.9,"taskRating":1300.2}""";

    private const int InitialSkillRating = 1000,
        XpSkillRatingInResponse = 1234;

    private static bool HasValidSignature(HttpRequest request) =>
        HasValidSignature(request.Headers["Timestamp"], request.Body!, request.Headers["Request-Signature"]);

    /// <summary>
    /// The signature is an HMAC-SHA256 over the timestamp followed directly by the body, written as
    /// lowercase hex. The comparison is exact, so uppercase digits or a separator between the two
    /// parts would not match.
    /// </summary>
    private static bool HasValidSignature(string timestamp, string body, string signature) =>
        signature
        == Convert.ToHexStringLower(HMACSHA256.HashData(Encoding.UTF8.GetBytes(SigningKey), Encoding.UTF8.GetBytes(timestamp + body)));

    [Fact]
    public void CompletedLevelIsReportedWithASignature()
    {
        const int CompletedTasks = 1,
            TierOfFirstRating = 2,
            KFactorUpToLevel10 = 40;
        var request = CompletePlayerLevel9AndGetReport();
        Assert.True(HasValidSignature(request));
        var report = JObject.Parse(request.Body!);
        Assert.Equal(9, (int)report["level"]!);
        Assert.Equal(CompletedTasks, (int)report["task_count"]!);
        Assert.Equal(TierOfFirstRating, (int)report["task_tier"]!);
        Assert.Equal(KFactorUpToLevel10, (int)report["k_factor"]!);
        // The report gives the duration in seconds, which depends on how long serving one customer
        // took; hence a range.
        Assert.InRange((double)report["duration"]!, 2, 60);
        // The key may go into the signature but into no line of the log.
        Assert.DoesNotContain(Game.LogMessages, line => line.Contains(SigningKey));
    }

    [Fact]
    public void RatingsInTheResponseToALevelReportAreSavedAndSelectTheTier()
    {
        // The server has responded with a task rating of 1300.
        CompletePlayerLevel9AndGetReport();
        const int LowestRatingOfThirdTier = 1200;
        // A task rating of 1300 lies above 1200, where the third tier begins, so the tier changes
        // without a restart.
        Assert.Equal(LowestRatingOfThirdTier, Handler.Tier!.Config.MinTaskRating);
        // The restart shows that the ratings were saved and not only held in memory.
        RestartOnBoard();
        Assert.Equal("xp_1234_task_1300_xptier_3_tasktier_3", Handler.DescribeSkillRatingsForReport());
    }

    /// <summary>The server accepts only a signed report.</summary>
    private HttpRequest CompletePlayerLevel9AndGetReport()
    {
        StartAtLevel(9, SportsBagLevel4);
        // One completed task gives the count of 1 that the report has to carry.
        CompleteTask(TasksInSlots[0]);
        HttpRequest? report = null;
        SetServerUrl("https://rating.test");
        Http.AddLocalServer("https://rating.test/level/rating", request =>
        {
            report = request;
            // A wrong signature gets 401 and no ratings, so the tests that expect new ratings
            // depend on the signature too.
            return HasValidSignature(request) ? new(200, RatingResponseJson) : new(401);
        });
        // Reports level 9 as completed directly, so the player need not earn the XP for it.
        Handler.OnPlayerLevelCompleted(9);
        Game.RunFor(1);
        return report!;
    }

    /// <summary>
    /// The rows are an error beside usable ratings, a body that is not JSON, a failed status with a
    /// good body, and no response at all, where only the timeout ends the request.
    /// </summary>
    [Theory]
    [InlineData(200, """{"xpRating":5,"taskRating":5,"error":"unknown group"}""")]
    [InlineData(200, "<html>")]
    [InlineData(500, RatingResponseJson)]
    [InlineData(0, null)]
    public void FailedRatingRequestReturnsTheOldRatingsOnce(int httpStatus, string? body)
    {
        const float LongerThanTimeout = 7.2f;
        StartAtLevel(9);
        SetServerUrl("https://rating.test");
        Http.AddLocalServer("https://rating.test", _ => body == null ? null : new(httpStatus, body));
        List<(int XpRating, int TaskRating)> returnedRatings = [];
        Handler
            .GetSkillRatingHandler()!
            .SendPlayerLevelStatistics(new() { CompletedLevel = 9 }, (xpRating, taskRating) => returnedRatings.Add((xpRating, taskRating)));
        Game.RunFrames((int)(LongerThanTimeout * 10), 0.1f);
        // The callback must have come once by now. The five seconds that follow would reveal a
        // second call, for instance a late timeout after a failure already handled.
        Assert.Single(returnedRatings);
        Game.RunFrames(50, 0.1f);
        Assert.Equal([(InitialSkillRating, InitialSkillRating)], returnedRatings);
    }

    [Theory]
    // The game waits seven seconds for the response.
    [InlineData(1, XpSkillRatingInResponse)]
    [InlineData(8, InitialSkillRating)]
    public void RatingsOfARealServerAreAcceptedOnlyWithinTheTimeout(int secondsUntilResponse, int expectedRating)
    {
        StartAtLevel(9);
        // Port 0 lets the system choose a free port, and the address is read back from the
        // listener.
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        SetServerUrl($"http://{listener.LocalEndpoint}");
        // This thread plays the server further down, so the request has to run on another one;
        // otherwise each side would wait for the other.
        BackgroundJobs.RunsJobsOnCallingThread = false;
        Handler.OnPlayerLevelCompleted(9);

        // Waits at most nine seconds for a connection, so a request that never comes fails here
        // instead of blocking AcceptTcpClient for good.
        Assert.True(listener.Server.Poll(TimeSpan.FromSeconds(9), SelectMode.SelectRead));
        using var connection = listener.AcceptTcpClient();
        var reader = new StreamReader(connection.GetStream());
        AssertRequestIsSignedReport(reader);
        // Ten frames of a tenth of a second make one second of game time, so the rows answer after
        // 1 and after 8 seconds, on either side of the timeout.
        Game.RunFrames(secondsUntilResponse * 10, 0.1f);
        SendRatings(connection);
        // The client closes the connection after it has read the response.
        reader.ReadToEnd();

        // The game may need some seconds to apply a rating.
        var maxFrames = expectedRating == InitialSkillRating ? 100 : 3000;
        // Ends as soon as the rating changes. Where it must not change, all 100 rounds have to
        // pass, at least a second in real time. The other case may take 3000, because the response
        // arrives on another thread.
        for (int frame = 0; frame < maxFrames && SavedTasks.XpRating == InitialSkillRating; frame++)
        {
            Thread.Sleep(10);
            Game.RunFrames(1);
        }
        Assert.Equal(expectedRating, SavedTasks.XpRating);
    }

    /// <summary>
    /// Reads exactly one request and no further, since the client keeps the connection open until
    /// it is answered.
    /// </summary>
    private static void AssertRequestIsSignedReport(StreamReader request)
    {
        Assert.StartsWith("POST /level/rating ", request.ReadLine());
        var headers = new Dictionary<string, string>();
        // The blank line after the headers splits into a single part, does not match the pattern
        // and so ends the loop.
        while (request.ReadLine()!.Split(": ") is [var name, var value])
            headers[name] = value;
        // Content-Length counts bytes and the buffer counts characters, which agree as long as the
        // body is plain ASCII.
        var body = new char[int.Parse(headers["Content-Length"])];
        request.ReadBlock(body);
        Assert.True(HasValidSignature(headers["Timestamp"], new(body), headers["Request-Signature"]));
    }

    /// <summary>
    /// The length of the string can serve as Content-Length because the JSON holds only ASCII
    /// characters.
    /// </summary>
    private static void SendRatings(TcpClient connection) =>
        connection
            .GetStream()
            .Write(
                Encoding.UTF8.GetBytes(
                    $"HTTP/1.1 200 OK\r\nConnection: close\r\nContent-Length: {RatingResponseJson.Length}\r\n\r\n{RatingResponseJson}"
                )
            );

    [Theory]
    [InlineData(true, 1)]
    [InlineData(false, 0)]
    public void LevelIsRatedOnlyIfGeneratedTasksWereAlreadyEnabledAtItsStart(bool wereEnabledAtStart, int expectedRequests)
    {
        StartAtLevel(9);
        SetServerUrl("https://rating.test");
        int requests = 0;
        Http.AddLocalServer("https://rating.test", _ =>
        {
            requests++;
            return new(200, RatingResponseJson);
        });
        // The flag belongs to the start of the level: if it is false, no request is sent, although
        // generated tasks are on now.
        SavedTasks.LevelStartConfigEnabled = wereEnabledAtStart;
        Handler.GetSkillRatingHandler()!.SendPlayerLevelStatistics(new() { CompletedLevel = 9 }, (_, _) => { });
        Game.RunFor(1);
        Assert.Equal(expectedRequests, requests);
    }

    [Fact]
    public void LevelWithoutTaskConfigIsReportedWithDefaultValues()
    {
        // The config of generated tasks begins at a higher level.
        const int LevelWithoutConfig = 5,
            DefaultChecksum = 0,
            DefaultTier = 1;
        StartAtLevel(9);
        // The recorder has to exist before the report is made, or it would miss the event.
        var reports = new RecordedBusEvents<AnalyticsEvents.LevelWithGeneratedTasksCompleted>();
        Handler.GetSkillRatingHandler()!.SendPlayerLevelStatistics(new() { CompletedLevel = LevelWithoutConfig }, (_, _) => { });
        Assert.Equal(DefaultChecksum, reports[0].TaskSlotChecksum);
        Assert.Equal(DefaultTier, reports[0].SkillRatingTierForLevelXp);
        Assert.Equal(DefaultTier, reports[0].SkillRatingTierForTasks);
    }

    [Fact]
    public void ABreakOfTwoMinutesOrMoreDoesNotCountAsTimeOnTheBoard()
    {
        StartAtLevel(9);
        var ratings = Handler.GetSkillRatingHandler()!;
        // The tap marks the last activity, from which the break is measured.
        Game.Tap("6,7");
        float before = ratings.GetSecondsOnBoardSinceLevelUp();
        // A break of less than two minutes counts as time on the board.
        Game.RunFrames(119, 1);
        Assert.InRange(ratings.GetSecondsOnBoardSinceLevelUp() - before, 118, 120);

        // After two minutes, the whole break is subtracted.
        Game.RunFrames(100, 1);
        // By now 219 seconds have passed without a touch. The 119 counted a moment ago are taken
        // back too, so the value returns to where it was before the break.
        Assert.InRange(ratings.GetSecondsOnBoardSinceLevelUp() - before, -1, 1);
    }

    /// <summary>
    /// Sets the address and the key together; the key is the one that HasValidSignature checks
    /// against.
    /// </summary>
    private static void SetServerUrl(string url) =>
        (AppSettings.SettingOverridesByName["RatingAddress"], AppSettings.SettingOverridesByName["RatingApiKeyProd"]) = (url, SigningKey);
}
