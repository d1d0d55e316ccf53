using System.Security.Cryptography;
using static RibbonRoom.ApiModels;

namespace RibbonRoom;

// Loads and saves the account on this device. The secrets for signing in have their own file.
public sealed partial class LeaderboardController
{
    private const string StoreKey = "LeaderboardController",
        SecretsFileName = "account.json";

    /// <summary>
    /// The content of the secrets file. The file is only read at the start, because another program may lock it while the game runs.
    /// </summary>
    private string? _storedSecrets;

    /// <summary>
    /// Secrets that could not be written, for example because the disk is full. They are static so that they survive a restart of the game
    /// within the same process.
    /// </summary>
    private static string? _unwrittenSecrets;

    /// <summary>The tokens of the backends that are not in use now.</summary>
    private Dictionary<string, string> _otherTokensByBackend = [];

    private LeaderboardEntity Load()
    {
        var player = JsonUtils.LoadSave<LeaderboardEntity>(StoreKey) ?? new();
        if (player.corvane_id == "")
            player.corvane_id = MasterController.GetDeviceUniqueIdentifier();
        _storedSecrets = ReadSecrets();
        var secrets = ParseSecrets(_unwrittenSecrets ?? _storedSecrets);
        if (secrets != null)
        {
            player.token = secrets.token;
            player.password = secrets.password;
            player.key = secrets.key;
            _otherTokensByBackend = secrets.other_tokens;
        }
        var wasSavedBefore = player.key != "";
        if (wasSavedBefore)
            return player;
        if (player.password == "")
            player.password = GetPassword(player.corvane_id);
        player.key = Convert.ToHexString(RandomNumberGenerator.GetBytes(16));
        Save(player);
        return player;
    }

    private static Secrets? ParseSecrets(string? json)
    {
        if (json == null)
            return null;
        var secrets = MissingValueFiller.FillMissingValues(JsonUtils.Deserialize<Secrets>(json));
        return secrets is { password: not "" } ? secrets : null;
    }

    private void Save() => Save(LeaderboardEntity);

    private void Save(LeaderboardEntity player)
    {
        var secrets = JsonUtils.SerializeWithRetries(
            new Secrets
            {
                token = player.token,
                password = player.password,
                key = player.key,
                other_tokens = _otherTokensByBackend,
            }
        );
        if (secrets != _storedSecrets)
            WriteSecrets(secrets);
        // Both copies of the account are replaced at once: loading prefers the compressed copy, and neither copy may keep the old secrets.
        var json = JsonUtils.SerializeWithRetries(player);
        Store.SetString(JsonUtils.CompressedKeyPrefix + StoreKey, JsonUtils.Compress(json));
        DataSaveWrapper.SaveString(StoreKey, json);
    }

    private static string? ReadSecrets()
    {
        string? secrets = null;
        DataFiles.TryAndLogError("The account cannot be read", () => secrets = DataFiles.ReadSecret(SecretsFileName));
        return secrets;
    }

    private void WriteSecrets(string secrets)
    {
        var isWritten = DataFiles.TryAndLogError("The account cannot be written yet", () =>
            DataFiles.WriteSecret(SecretsFileName, secrets)
        );
        // After a failure _storedSecrets stays as it was, so the next save tries again.
        if (isWritten)
            _storedSecrets = secrets;
        _unwrittenSecrets = isWritten ? null : secrets;
    }

    private sealed class Secrets
    {
        public string token = "";
        public string password = "";
        public string key = "";
        public Dictionary<string, string> other_tokens = [];
    }
}
