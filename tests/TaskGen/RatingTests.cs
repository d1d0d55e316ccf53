/*
 * Checks how a finished level is reported to the rating service and what its answer changes.
 * ReportTo sets the address and key, which must happen before a report is sent; the report then
 * goes to a local handler or, in one test, to a real socket. IsSigned recomputes the signature as
 * the service would. Two further tests look at the figures of the report event and at the board
 * time.
 */
using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Text;
using Newtonsoft.Json.Linq;

namespace Tests.TaskGenTests;

public sealed class RatingTests : GeneratedGame
{
    private const string Key = "test-signing-key";
    private const string Answer = """{"xpRating":1234.9,"taskRating":1300.2}""";

    /// <summary>
    /// The signature is the lower-case hex HMAC-SHA256 of the timestamp directly followed by the
    /// body, with nothing in between.
    /// </summary>
    private static bool IsSigned(string timestamp, string body, string signature) =>
        signature == Convert.ToHexStringLower(HMACSHA256.HashData(Encoding.UTF8.GetBytes(Key), Encoding.UTF8.GetBytes(timestamp + body)));

    [Fact]
    public void A_finished_level_is_reported_with_its_signature_and_the_answer_picks_the_tier()
    {
        StartAt(9, "20_4");
        Serve(SlotTasks[0]);
        JObject? report = null;
        ReportTo("https://rating.test");
        Http.AddLocalServer("https://rating.test/level/rating", request =>
        {
            report = JObject.Parse(request.Body!);
            // A wrong signature is answered with 401, so the ratings would stay as they were and
            // the tier checks below would fail.
            return IsSigned(request.Headers["Timestamp"], request.Body!, request.Headers["Request-Signature"])
                ? new(200, Answer)
                : new(401);
        });
        Handler.OnLevelCompleted(9);
        Game.RunFor(1);

        Assert.Equal(
            (9, 1, 2, 40),
            ((int)report!["level"]!, (int)report["task_count"]!, (int)report["task_tier"]!, (int)report["k_factor"]!)
        );
        Assert.InRange((double)report["duration"]!, 2, 60);
        Assert.Equal(1200, Handler.CurrentTierConfig!.MinTaskRating);
        // After a restart the ratings can only come from the save. The report shows them without
        // their fractions: 1234.9 as 1234 and 1300.2 as 1300.
        Reopen();
        Assert.Equal("xp_1234_task_1300_xptier_3_tasktier_3", Handler.GetRatingsForReport());
        Assert.DoesNotContain(Game.LogMessages, line => line.Contains(Key));
    }

    /// <summary>
    /// The cases are an error beside valid-looking ratings, a body that is no JSON, a status of 500
    /// with a good body, and no answer at all. The callback then gets the unchanged 1000 and 1000.
    /// </summary>
    [Theory]
    [InlineData(200, """{"xpRating":5,"taskRating":5,"error":"unknown group"}""")]
    [InlineData(200, "<html>")]
    [InlineData(500, Answer)]
    [InlineData(0, null)]
    public void A_failed_or_silent_service_calls_back_once_and_changes_nothing(int status, string? body)
    {
        StartAt(9);
        ReportTo("https://rating.test");
        Http.AddLocalServer("https://rating.test", _ => body == null ? null : new(status, body));
        List<(int, int)> answers = [];
        Handler.GetGlickoRatingHandler()!.SendLevelRating(new() { CompletedLevel = 9 }, (xp, task) => answers.Add((xp, task)));
        // After 7.2 seconds of game time even the silent service must have led to a callback. The
        // 5 seconds that follow would show a second one.
        Game.RunFrames(72, 0.1f);
        Assert.Single(answers);
        Game.RunFrames(50, 0.1f);

        Assert.Equal([(1000, 1000)], answers);
    }

    [Theory]
    [InlineData(1, 1234)]
    [InlineData(8, 1000)]
    public void A_listening_service_can_check_the_signature_and_is_heard_only_if_it_answers_in_time(int seconds, int rating)
    {
        StartAt(9);
        // Port 0 lets the system choose a free port, which LocalEndpoint then tells.
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        ReportTo($"http://{listener.LocalEndpoint}");
        // The request has to run in the background, because this same thread plays the service and
        // answers it further down.
        BackgroundJobs.RunsInline = false;
        Handler.OnLevelCompleted(9);

        Assert.True(listener.Server.Poll(TimeSpan.FromSeconds(9), SelectMode.SelectRead));
        using var connection = listener.AcceptTcpClient();
        var reader = new StreamReader(connection.GetStream());
        Assert.StartsWith("POST /level/rating ", reader.ReadLine());
        var headers = new Dictionary<string, string>();
        // The blank line after the headers splits into one part only, so the pattern fails and the
        // loop ends right before the body.
        while (reader.ReadLine()!.Split(": ") is [var name, var value])
            headers[name] = value;
        var body = new char[int.Parse(headers["Content-Length"])];
        reader.ReadBlock(body);
        Assert.True(IsSigned(headers["Timestamp"], new(body), headers["Request-Signature"]));

        // This is game time, not real time: 80 frames of 0.1 seconds make the answer 8 seconds
        // late.
        Game.RunFrames(seconds * 10, 0.1f);
        connection
            .GetStream()
            .Write(Encoding.UTF8.GetBytes($"HTTP/1.1 200 OK\r\nConnection: close\r\nContent-Length: {Answer.Length}\r\n\r\n{Answer}"));
        // The client hangs up when it has read the answer.
        reader.ReadToEnd();
        // An answer in time ends the wait as soon as the rating changes. For a late one the loop
        // runs its 100 rounds, about a second, to show that nothing changes.
        for (int frame = 0; frame < (rating == 1000 ? 100 : 3000) && State.XpRating == 1000; frame++)
        {
            Thread.Sleep(10);
            Game.RunFrames(1);
        }
        Assert.Equal(rating, State.XpRating);
    }

    [Theory]
    [InlineData(true, 1)]
    [InlineData(false, 0)]
    public void A_level_that_began_under_other_rules_is_not_rated(bool isSameRule, int reports)
    {
        StartAt(9);
        ReportTo("https://rating.test");
        int heard = 0;
        Http.AddLocalServer("https://rating.test", _ => new(200, heard++ < 9 ? Answer : ""));
        State.LevelStartConfigEnabled = isSameRule;
        Handler.GetGlickoRatingHandler()!.SendLevelRating(new() { CompletedLevel = 9 }, (_, _) => { });
        Game.RunFor(1);
        Assert.Equal(reports, heard);
    }

    /// <summary>
    /// Level 5 has no figures to report, so the event carries version 0 and tier 1 for both
    /// ratings.
    /// </summary>
    [Fact]
    public void ALevelBelowTheFirstRowIsReportedWithoutItsFigures()
    {
        StartAt(9);
        var reports = new Heard<ReportEvents.DynamicTaskLevelCompleted>();
        Handler.GetGlickoRatingHandler()!.SendLevelRating(new() { CompletedLevel = 5 }, (_, _) => { });
        Assert.Equal((0, 1, 1), (reports[0].TaskVersion, reports[0].XpTier, reports[0].TaskTier));
    }

    [Fact]
    public void Only_time_spent_touching_the_uncovered_board_counts()
    {
        StartAt(9);
        var ratings = Handler.GetGlickoRatingHandler()!;
        Game.Tap("6,7");
        // Read right after the tap. The next 119 seconds without a touch still count, but after
        // 100 more the total is back at this value, so a long idle spell is taken off again as a
        // whole.
        float before = ratings.GetTotalBoardTimeSeconds();
        Game.RunFrames(119, 1);
        Assert.InRange(ratings.GetTotalBoardTimeSeconds() - before, 118, 120);

        Game.RunFrames(100, 1);
        Assert.InRange(ratings.GetTotalBoardTimeSeconds() - before, -1, 1);
    }

    private static void ReportTo(string address) =>
        (Settings.Overrides["RatingAddress"], Settings.Overrides["RatingApiKeyProd"]) = (address, Key);
}
