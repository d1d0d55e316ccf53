using static VevazAzovaz.Backend.ApiModels;

namespace VevazAzovaz.Backend;

// Who stands where. Equals stand before the player: she gains a place by overtaking.
public sealed partial class TownServer
{
    private HttpResponse Profile(ProfileRequest? request) =>
        Find(request?.corvane_id, request?.password) is { } account
            ? Ok(new ProfileResponse { rank = RankOf(account, false), rank_country = RankOf(account, true) })
            : Refused();

    private HttpResponse Describe(string id, TownAccount account) =>
        Ok(
            new LoginResponse
            {
                corvane_id = id,
                token = account.Token,
                display_name = account.display_name,
                country_code = country(),
                country = country(),
                level = account.level,
                rank = RankOf(account, false),
                rank_country = RankOf(account, true),
            }
        );

    private HttpResponse Board(HttpRequest request, string limitText, bool isStreet)
    {
        var id = request.Headers.GetValueOrDefault("user-id", "");
        if (!int.TryParse(limitText, out var limit) || Find(id) is not { } account)
            return Refused(400);

        var rows = People(account, isStreet)
            .Select(neighbour => new LeaderboardItem
            {
                id = PublicIdOf(neighbour.Name),
                display_name = neighbour.Name,
                level = neighbour.Level,
                country_code = neighbour.IsStreet ? country() : "",
            })
            .ToList();
        var self = new LeaderboardItem
        {
            id = PublicIdOf(id),
            display_name = account.display_name,
            level = account.level,
            country_code = country(),
        };
        rows.Insert(RankOf(account, isStreet) - 1, self);
        return Ok(new LeaderboardResponse { items = [.. rows.Take(limit)] });
    }

    private int RankOf(TownAccount account, bool isStreet) =>
        People(account, isStreet).Count(neighbour => neighbour.Level >= account.level) + 1;

    private List<(string Name, int Level, bool IsStreet)> People(TownAccount account, bool isStreet) =>
        people.Board((Now - account.created) / MillisecondsADay, isStreet);
}
