using static RibbonRoom.ApiModels;

namespace RibbonRoom;

// Who stands where. Equals stand before the player: she gains a place by overtaking.
public sealed partial class LocalServer
{
    private HttpResponse GetProfile(HttpRequest httpRequest, ProfileRequest? request)
    {
        if (FindAuthenticatedAccount(httpRequest, request?.corvane_id) is not { } account)
            return CreateErrorResponse();
        var (rank, street) = GetRanks(account);
        return CreateResponse(
            new ProfileResponse
            {
                rank = rank,
                rank_country = street,
                has_coupons = account.coupons.Exists(coupon => coupon.is_active),
            }
        );
    }

    private HttpResponse CreateLoginResponse(string id, LocalServerAccount account)
    {
        var (rank, street) = GetRanks(account);
        return CreateResponse(
            new LoginResponse
            {
                corvane_id = id,
                token = account.Token,
                display_name = account.display_name,
                country_code = country(),
                country = country(),
                level = account.level,
                is_tester = account.is_tester,
                rank = rank,
                rank_country = street,
            }
        );
    }

    private HttpResponse GetLeaderboard(HttpRequest request, string limitText, bool isCountryOnly)
    {
        var id = request.Headers.GetValueOrDefault("user-id", "");
        if (!int.TryParse(limitText, out var limit) || FindAccount(id) is not { } account)
            return CreateErrorResponse(400);
        var rows = GetOtherRows(account)
            .Where(neighbour => neighbour.IsStreet || !isCountryOnly)
            .Select(neighbour => neighbour.Row)
            .ToList();
        rows.Insert(rows.Count(row => row.level >= account.level), CreateRow(account));
        return CreateResponse(new LeaderboardResponse { items = [.. rows.Take(limit)] });
    }

    private (int Town, int Street) GetRanks(LocalServerAccount account)
    {
        var ahead = GetOtherRows(account).TakeWhile(neighbour => neighbour.Row.level >= account.level).ToList();
        return (ahead.Count + 1, ahead.Count(neighbour => neighbour.IsStreet) + 1);
    }

    /// <summary>All but the player, best first.</summary>
    private IEnumerable<(LeaderboardItem Row, bool IsStreet)> GetOtherRows(LocalServerAccount account) =>
        bots.GetRankedBots((Now - account.created) / MillisecondsPerDay)
            .Select(neighbour =>
                (
                    new LeaderboardItem
                    {
                        id = GetPublicId(neighbour.Name),
                        display_name = neighbour.Name,
                        level = neighbour.Level,
                        country_code = neighbour.IsStreet ? country() : "",
                    },
                    neighbour.IsStreet
                )
            )
            .Concat(FindOtherAccounts(account).Select(other => (CreateRow(other), true)))
            .OrderByDescending(neighbour => neighbour.Item1.level);

    private LeaderboardItem CreateRow(LocalServerAccount account) =>
        new()
        {
            id = account.public_id,
            display_name = account.display_name,
            level = account.level,
            country_code = country(),
        };

    /// <summary>The other players of this server. Who has no name yet is not listed.</summary>
    private IEnumerable<LocalServerAccount> FindOtherAccounts(LocalServerAccount account) =>
        files
            .Names.Where(name => !name.StartsWith(SavePrefix, StringComparison.Ordinal))
            .Select(ReadFile<LocalServerAccount>)
            .OfType<LocalServerAccount>()
            .Where(other => other.public_id != account.public_id && other.display_name != "");
}
