using System.Security.Cryptography;
using System.Text;
using Newtonsoft.Json.Linq;

namespace Tests.TaskGenTests;

public sealed class RatingTests : GeneratedGame
{
    private const string Key = "test-signing-key";
    private const string Answer = """{"xpRating":1234.9,"taskRating":1300.2}""";

    private static bool IsSigned(string timestamp, string body, string signature) =>
        signature == Convert.ToHexStringLower(HMACSHA256.HashData(Encoding.UTF8.GetBytes(Key), Encoding.UTF8.GetBytes(timestamp + body)));

    [Fact]
    public void A_finished_level_is_reported_with_its_signature_and_the_answer_picks_the_tier()
    {
        StartAt(9, "20_4");
        Serve(SlotTasks[0]);
        JObject? report = null;
        ReportTo("https://rating.test");
        Http.Serve("https://rating.test/level/rating", request =>
        {
            report = JObject.Parse(request.Body!);
            return IsSigned(request.Headers["Timestamp"], request.Body!, request.Headers["Request-Signature"])
                ? new(200, Answer) : new(401);
        });
        Handler.OnLevelComplete(9);
        Game.Step(1);

        Assert.Equal((9, 1, 2, 40),
            ((int)report!["level"]!, (int)report["task_count"]!, (int)report["task_tier"]!, (int)report["k_factor"]!));
        Assert.InRange((double)report["duration"]!, 2, 60);
        Assert.Equal(1200, Handler.CurrentTierConfig!.MinTaskRating);
        Reopen();
        Assert.Equal("xp_1234_task_1300_xptier_3_tasktier_3", Handler.GetEloUserProperty());
        Assert.DoesNotContain(Game.Messages, line => line.Contains(Key));
    }

    [Theory]
    [InlineData(200, """{"xpRating":5,"taskRating":5,"error":"unknown group"}""")]
    [InlineData(200, "<html>")]
    [InlineData(500, Answer)]
    [InlineData(0, null)]
    public void A_failed_or_silent_service_calls_back_once_and_changes_nothing(int status, string? body)
    {
        StartAt(9);
        ReportTo("https://rating.test");
        Http.Serve("https://rating.test", _ => body == null ? null : new(status, body));
        List<(int, int)> answers = [];
        Handler.GetGlickoRatingHandler()!.SendLevelRating(new() { CompletedLevel = 9 }, (xp, task) => answers.Add((xp, task)));
        Game.Frames(72, 0.1f);
        Assert.Single(answers);
        Game.Frames(50, 0.1f);

        Assert.Equal([(1000, 1000)], answers);
    }

    [Fact]
    public void Only_time_spent_touching_the_uncovered_board_counts()
    {
        StartAt(9);
        var ratings = Handler.GetGlickoRatingHandler()!;
        Game.Tap("6,7");
        float before = ratings.GetTotalBoardTimeSeconds();
        Game.Frames(119, 1);
        Assert.InRange(ratings.GetTotalBoardTimeSeconds() - before, 118, 120);

        Game.Frames(100, 1);
        Assert.InRange(ratings.GetTotalBoardTimeSeconds() - before, -1, 1);
    }

    private static void ReportTo(string address) =>
        (Settings.Overrides["RatingAddress"], Settings.Overrides["RatingApiKeyProd"]) = (address, Key);
}
