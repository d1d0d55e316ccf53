/*
 * Takes the commands that RunCommand does not match itself and changes the game, the simulated
 * device or the fake online services for them. RunSetupCommand chooses by the literal words and by
 * their number, so a wrong number of arguments ends in its default case. The two "service" forms
 * go on to helpers that throw on an unknown name before they change anything. RunCommands catches
 * what is thrown here and adds the line of the script.
 */
using Newtonsoft.Json.Linq;

namespace Workbench;

// Commands that create a situation directly instead of playing up to it.
public sealed partial class GameScriptRunner
{
    private void RunSetupCommand(string[] words)
    {
        switch (words)
        {
            // Each further word is one input, so an input cannot contain a space.
            case ["cheat", var name, .. var inputs]:
                game.CallCheat(name, inputs);
                break;
            // For example, "set Coin 500" calls the cheat with the inputs Field=Coin and
            // Value=500.
            case ["set", var name, var value]:
                game.CallCheat(nameof(PlayerCheats.SetPlayer), $"Field={name}", $"Value={value}");
                break;
            case ["win", var item]:
                var kind = ItemKeyConverter.ParseItemInfo(item);
                BoardCheats.SpawnItem(kind.SetID, kind.Level);
                break;
            case ["threads"]:
                game.RunsJobsOnOtherThreads = true;
                break;
            case ["line", ("cut" or "back") and var state]:
                Device.IsOnline = state == "back";
                break;
            case ["ads", "revenue", var dollars]:
                game.CallCheat("SetAds", $"Revenue={dollars}");
                break;
            case ["ads", var mood]:
                game.CallCheat("SetAds", $"Mood={mood}");
                break;
            case ["equip", var level, var boosters]:
                game.SetPlayerLevelAndBoosters(int.Parse(level), int.Parse(boosters));
                break;
            case ["stock"]:
                game.PutItemsForNextTaskOnBoard();
                break;
            case ["makeover", var character, var tasksDone]:
                game.SetMakeoverProgress(int.Parse(character), int.Parse(tasksDone));
                break;
            // The words are joined with single spaces, so longer gaps shrink. A ';' cannot be part
            // of the value, because RunLine has already split there.
            case ["setting", { } name, .. var value]:
                AppSettings.SettingOverridesByName[name] = string.Join(' ', value);
                break;
            // Must stand before the next case, which would take "service publish KEY" for a
            // service named "publish".
            case ["service", "publish", var feature, .. var value]:
                PublishRemoteFeature(feature, JToken.Parse(string.Join(' ', value)));
                break;
            case ["service", var name, var mood]:
                SetServiceState(game.StartFakeOnlineServices(), name, Enum.Parse<FakeOnlineServiceState>(mood, ignoreCase: true));
                break;
            case ["lessons"]:
                HeadlessGame.SetTutorialsEnabled(true);
                break;
            case ["follow", var step]:
                new TutorialAutoPlayer(game).PlayUntilStep(int.Parse(step));
                break;
            // The comparison is "at least", so a level that is skipped on the way up also ends the
            // play.
            case ["reach", var level]:
                new SimulatedPlayer(game).PlayUntil(() => game.User.Level >= int.Parse(level));
                break;
            case ["language", var language]:
                Device.Language = language;
                break;
            default:
                throw new HeadlessGameException(
                    $"Unknown script command, or wrong number of arguments: {string.Join(' ', words)}. docs/WORKBENCH.md lists all commands"
                );
        }
    }

    /// <summary>
    /// Publishes only a known key whose value passes the reference checks; otherwise it throws,
    /// with the first error found.
    /// </summary>
    private void PublishRemoteFeature(string key, JToken value)
    {
        var feature = AllRemoteFeatures.FindFeature(key);
        if (feature == null)
        {
            var similarKey = KnownContentNames.FindSimilarName(key, AllRemoteFeatures.List.Select(known => known.Key));
            throw new HeadlessGameException(
                $"There is no remote config '{key}'. {(similarKey == null ? "content/defaults/README.md lists the keys" : $"Did you mean {similarKey}?")}"
            );
        }
        if (ContentReferenceChecks.FindErrorsInRemoteConfig(feature, value).FirstOrDefault() is { } error)
            throw new HeadlessGameException($"{key}: {error}");
        game.StartFakeOnlineServices().PublishRemoteFeature(key, value);
    }

    private static void SetServiceState(FakeOnlineServices services, string serviceName, FakeOnlineServiceState state)
    {
        // The switch only picks the action, and the call below runs it. An unknown name therefore
        // throws before a state is set.
        Action set = serviceName switch
        {
            "all" => () => services.SetAllServiceStates(state),
            "backend" => () => services.BackendState = state,
            "configuration" => () => services.ConfigurationServiceState = state,
            "events" => () => services.AnalyticsServiceState = state,
            "attribution" => () => services.AttributionServiceState = state,
            _ => throw new HeadlessGameException(
                $"Unknown service '{serviceName}'. Possible are all, backend, configuration, events and attribution"
            ),
        };
        set();
    }
}
