using static VevazAzovaz.Backend.ApiModels;

namespace Tests.LeaderboardTests;

/// <summary>The town answers requests without a game.</summary>
public sealed class TownServerTests : IDisposable
{
    private const string Secret = "a secret",
        Rosie = "a/b?c&d";

    private static readonly DateTime Start = new(2026, 5, 1, 12, 0, 0, DateTimeKind.Utc);

    private readonly Bench _bench = new();
    private readonly MemoryFiles _files = new();
    private readonly TownServer _town;
    private DateTime _now = Start;

    public TownServerTests() => _town = new(_files, TownPeople.Load(), Secret, () => _now, () => "DE");

    public void Dispose() => _bench.Dispose();

    [Theory]
    [InlineData(1, 0, 200)]
    [InlineData(2, 0, 174)]
    [InlineData(16, 0, 100)]
    [InlineData(61, 0, 1)]
    [InlineData(1, 400, 200)]
    public void Equals_stand_before_the_player(int level, int days, int place)
    {
        SignIn(Rosie, 1);
        _now = Start.AddDays(days);
        var answer = SignIn(Rosie, level)!;
        Assert.Equal(place, answer.rank);
        Assert.InRange(answer.rank_country, place / 3, place / 3 + 2);
    }

    [Fact]
    public void A_week_away_costs_a_place_or_two_and_a_wrong_clock_nothing_for_good()
    {
        var before = SignIn(Rosie, 16)!.rank;
        _now = Start.AddDays(7);
        Assert.InRange(SignIn(Rosie, 16)!.rank, before, before + 3);
        _now = Start.AddYears(9);
        Assert.Equal(200, SignIn(Rosie, 16)!.rank);
        _now = Start;
        Assert.Equal(before, SignIn(Rosie, 16)!.rank);
    }

    [Fact]
    public void Each_board_lists_the_player_at_her_place_and_names_nobodys_device()
    {
        SignIn(Rosie, 20);
        var answer = SignIn(Rosie, 20)!;
        foreach (
            var (url, rank) in new[] { ("/leaderboard/limit/100", answer.rank), ("/leaderboard/country/DE/limit/100", answer.rank_country) }
        )
        {
            var rows = Read<LeaderboardResponse>(Ask(url, null))!.items!;
            Assert.Equal(PublicIdOf(Rosie), rows[rank - 1].id);
            Assert.True(rows.Zip(rows.Skip(1)).All(pair => pair.First.level >= pair.Second.level));
            Assert.DoesNotContain(rows, row => row.id == Rosie);
        }
    }

    [Theory]
    [InlineData("mei_saturn", 409)]
    [InlineData("<b>", 406)]
    [InlineData("Rosie", 200)]
    public void A_name_is_taken_refused_or_kept(string name, int status)
    {
        SignIn(Rosie, 1);
        Assert.Equal(status, Rename(name, "password").Status);
        Assert.Equal(status == 200 ? name : "", SignIn(Rosie, 1)!.display_name);
    }

    [Fact]
    public void Only_the_password_opens_an_account_and_it_is_not_kept()
    {
        var token = SignIn(Rosie, 1)!.token;
        Assert.Equal(token, SignIn(Rosie, 1)!.token);
        Assert.Null(SignIn(Rosie, 1, "another"));
        Assert.Equal(403, Rename("Rosie", "another").Status);
        Assert.Equal(403, Ask("/user/clear", new ProfileRequest { corvane_id = Rosie, password = "another" }).Status);
        var (name, text) = Assert.Single(_files.Texts);
        Assert.Matches("^[0-9A-F]{64}[.]json$", name);
        Assert.DoesNotContain("\"password\"", text);

        Assert.True(Ask("/user/clear", new ProfileRequest { corvane_id = Rosie, password = "password" }).IsSuccess);
        Assert.Empty(_files.Texts);
    }

    [Fact]
    public void A_level_without_its_proof_is_refused()
    {
        var proof = LevelProof.Of(5, 110, [100, 200], Secret);
        Assert.True(LevelProof.Holds(proof, 5, 110, Secret));
        Assert.False(LevelProof.Holds(proof, 50, 110, Secret));
        Assert.False(LevelProof.Holds(proof, 5, 110, "guessed"));
        Assert.False(LevelProof.Holds("no proof", 5, 110, Secret));
        Assert.False(LevelProof.Holds("", 5, 110, Secret));
    }

    private LoginResponse? SignIn(string id, int level, string password = "password")
    {
        var request = new SigninRequest
        {
            corvane_id = id,
            password = password,
            level = level,
            xp = 10,
            kdw = LevelProof.Of(level, 10, [0, 100], Secret),
        };
        return Read<LoginResponse>(Ask("/user/login", request));
    }

    private HttpResponse Rename(string name, string password) =>
        Ask(
            "/user/update",
            new UpdateRequest
            {
                corvane_id = Rosie,
                password = password,
                display_name = name,
            }
        );

    private HttpResponse Ask(string url, object? body) =>
        _town.Answer(new(url, Body: body == null ? null : JsonUtils.ForceSerializeToJson(body)) { Headers = { ["user-id"] = Rosie } });

    private static T? Read<T>(HttpResponse response)
        where T : class => response.IsSuccess ? JsonUtils.Deserialize<T>(response.Text) : null;

    private sealed class MemoryFiles : ITownFiles
    {
        public Dictionary<string, string> Texts { get; } = [];

        public string? Read(string name) => Texts.GetValueOrDefault(name);

        public void Write(string name, string text) => Texts[name] = text;

        public void Delete(string name) => Texts.Remove(name);
    }
}
