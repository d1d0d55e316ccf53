using System.Security.Cryptography;
using static RibbonRoom.BackendApiModels;

namespace RibbonRoom;

// The credentials for signing in are saved in a separate file.
public sealed partial class BackendAccountController
{
    private const string AccountSaveKey = "LeaderboardController",
        CredentialsFileName = "account.json";

    /// <summary>
    /// The content of the credentials file. The file is only read at the start, because another program may lock it later.
    /// </summary>
    private string? _credentialsInFile;

    /// <summary>The tokens for other backends, to which the game may switch back.</summary>
    private Dictionary<string, string> _tokensByInactiveBackend = [];

    private LeaderboardEntity LoadAccount()
    {
        var player = StoredSaves.LoadSave<LeaderboardEntity>(AccountSaveKey) ?? new();
        if (player.corvane_id == "")
            player.corvane_id = Installation.DeviceId;
        LoadCredentials(player);
        var wasSavedBefore = player.key != "";
        if (!wasSavedBefore)
            CreateCredentialsAndSaveAccount(player);
        return player;
    }

    private void LoadCredentials(LeaderboardEntity player)
    {
        _credentialsInFile = ReadCredentials();
        var credentials = ParseCredentials(RestartTransition.Current.UnwrittenCredentials ?? _credentialsInFile);
        if (credentials == null)
            return;
        player.token = credentials.token;
        player.password = credentials.password;
        player.key = credentials.key;
        _tokensByInactiveBackend = credentials.other_tokens;
    }

    private void CreateCredentialsAndSaveAccount(LeaderboardEntity player)
    {
        if (player.password == "")
            player.password = GetAccountPassword(player.corvane_id);
        player.key = Convert.ToHexString(RandomNumberGenerator.GetBytes(16));
        SaveAccount(player);
    }

    private static Credentials? ParseCredentials(string? json)
    {
        if (json == null)
            return null;
        var credentials = MissingValueFiller.FillMissingValues(JsonUtils.Deserialize<Credentials>(json));
        return credentials is { password: not "" } ? credentials : null;
    }

    private void SaveAccount() => SaveAccount(LeaderboardEntity);

    private void SaveAccount(LeaderboardEntity player)
    {
        var credentials = JsonUtils.SerializeWithRetries(
            new Credentials
            {
                token = player.token,
                password = player.password,
                key = player.key,
                other_tokens = _tokensByInactiveBackend,
            }
        );
        if (credentials != _credentialsInFile)
            WriteCredentials(credentials);
        // Both copies of the account are replaced: neither may still contain the old credentials, and the compressed copy is preferred when
        // loading.
        var json = JsonUtils.SerializeWithRetries(player);
        KeyValueStore.SetString(StoredSaves.CompressedSaveKeyPrefix + AccountSaveKey, JsonUtils.Compress(json));
        KeyValueStoreWriter.SaveString(AccountSaveKey, json);
    }

    private static string? ReadCredentials()
    {
        string? credentials = null;
        PlayerDataFiles.TryFileActionOrLogError("The account cannot be read", () =>
            credentials = PlayerDataFiles.ReadSecretText(CredentialsFileName)
        );
        return credentials;
    }

    private void WriteCredentials(string credentials)
    {
        var isWritten = PlayerDataFiles.TryFileActionOrLogError("The account cannot be written yet", () =>
            PlayerDataFiles.WriteSecretText(CredentialsFileName, credentials)
        );
        // If writing fails, _credentialsInFile stays unchanged, so the next save tries again.
        if (isWritten)
            _credentialsInFile = credentials;
        RestartTransition.Current.UnwrittenCredentials = isWritten ? null : credentials;
    }

    private sealed class Credentials
    {
        public string token = "";
        public string password = "";
        public string key = "";
        public Dictionary<string, string> other_tokens = [];
    }

    /// <summary>Empty if the current backend has not issued a token.</summary>
    public string CurrentBackendToken =>
        HasBackendChanged
            ? _tokensByInactiveBackend.GetValueOrDefault(GetBackendName(BackendUrl, BackendApiConfig.UsesNewBackend()), "")
            : LeaderboardEntity.token;

    private bool HasBackendChanged =>
        LeaderboardEntity.token_address != BackendUrl || LeaderboardEntity.use_new_leaderboard != BackendApiConfig.UsesNewBackend();

    /// <summary>
    /// If the game now uses another backend, replaces the token with the one for that backend. The old token is kept, because the game may
    /// switch back.
    /// </summary>
    private void UseTokenOfCurrentBackend()
    {
        if (!HasBackendChanged)
            return;
        var player = LeaderboardEntity;
        var isNewBackend = BackendApiConfig.UsesNewBackend();
        var previousBackend = GetBackendName(player.token_address, player.use_new_leaderboard);
        var currentBackend = GetBackendName(BackendUrl, isNewBackend);
        _tokensByInactiveBackend.Remove(currentBackend, out var tokenOfCurrentBackend);
        if (player.token != "")
        {
            LogManager.Log("Leaderboard backend switched. Clearing token for re-authentication.");
            _tokensByInactiveBackend[previousBackend] = player.token;
        }
        player.token = tokenOfCurrentBackend ?? "";
        player.token_address = BackendUrl;
        player.use_new_leaderboard = isNewBackend;
        MarkAsSignedOut();
    }

    private static string GetBackendName(string url, bool isNewBackend) => $"{(isNewBackend ? "new" : "old")} {url}";
}
