/*
 * Runs the script commands that put the game, the fake services or the device into a wanted
 * situation. Do hands over each word list that none of its own cases match, so Arrange is the last
 * to look at a command and refuses what it does not know. Most cases call the game or set a static
 * value directly, while "follow" and "reach" play on until a condition holds. Exceptions from
 * parsing or from a refused command go up to Play, which adds the line.
 */
namespace Workbench;

// Short cuts to a situation.
public sealed partial class Script
{
    private void Arrange(string[] words)
    {
        switch (words)
        {
            case ["cheat", var name, .. var inputs]:
                game.CallCheat(name, inputs);
                break;
            case ["set", var name, var value]:
                game.CallCheat(nameof(PlayerCheats.SetPlayer), $"Field={name}", $"Value={value}");
                break;
            case ["win", var item]:
                var kind = StringUtils.ParseSetIDAndLevelItemInfo(item);
                BoardCheats.SpawnItem(kind.SetID, kind.Level);
                break;
            case ["threads"]:
                game.HasThreads = true;
                break;
            // Only these two words match, so any other state ends in the refusal below instead of
            // counting as "cut".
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
                game.Equip(int.Parse(level), int.Parse(boosters));
                break;
            case ["stock"]:
                game.Stock();
                break;
            case ["makeover", var character, var tasksDone]:
                game.SkipMakeoverTo(int.Parse(character), int.Parse(tasksDone));
                break;
            case ["setting", { } name, .. var value]:
                Settings.Overrides[name] = string.Join(' ', value);
                break;
            // This case must stay above the general one: "service publish X" also has three words
            // and would otherwise be read as a service named "publish" with the mood X.
            case ["service", "publish", var feature, .. var value]:
                game.OpenServices().Publish(feature, Newtonsoft.Json.Linq.JToken.Parse(string.Join(' ', value)));
                break;
            case ["service", var name, var mood]:
                SetMood(game.OpenServices(), name, Enum.Parse<ServiceMood>(mood, ignoreCase: true));
                break;
            case ["lessons"]:
                HeadlessEngine.SetLessons(true);
                break;
            case ["follow", var step]:
                new TutorialFollower(game).FollowUntil(int.Parse(step));
                break;
            case ["reach", var level]:
                new SimulatedPlayer(game).PlayUntil(() => game.User.Level >= int.Parse(level));
                break;
            case ["language", var language]:
                Device.Language = language;
                break;
            default:
                throw new PlayException($"There is no such command: {string.Join(' ', words)}");
        }
    }

    private static void SetMood(FakeServices services, string name, ServiceMood mood)
    {
        // The switch only picks the assignment, and set() carries it out. An unknown name throws
        // before any service has changed.
        Action set = name switch
        {
            "all" => () => services.SetAll(mood),
            "backend" => () => services.Backend = mood,
            "configuration" => () => services.Configuration = mood,
            "events" => () => services.Events = mood,
            "attribution" => () => services.Attribution = mood,
            _ => throw new PlayException($"There is no service '{name}'"),
        };
        set();
    }
}
