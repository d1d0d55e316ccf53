namespace ConfigSdk;

public sealed record AnalyticsEventParameter(string Key, object? Value);

/// <summary>A collected event in the service's wire format.</summary>
public class CollectedAnalyticsEvent
{
    public string event_name = "";

    /// <summary>The parameters as a JSON object.</summary>
    public string ep = "";

    /// <summary>The time in Unix seconds.</summary>
    public double ts;

    public string event_id = "";
    public string? screen;
    public string? screen_class;
    public string? previous_screen;
    public string? previous_screen_class;

    /// <summary>The user properties as a JSON object.</summary>
    public string up = "";

    public bool is_online;

    public static CollectedAnalyticsEvent Create(string eventName, IReadOnlyList<AnalyticsEventParameter>? parameters) =>
        new()
        {
            event_id = Rng.CreateGuid().ToString(),
            ts = TimeCorrectionService.GetCorrectedOrDeviceTimeMillis() / 1000.0,
            event_name = eventName,
            ep = FormatParameters(parameters),
        };

    private static string FormatParameters(IReadOnlyList<AnalyticsEventParameter>? parameters)
    {
        if (parameters is not { Count: > 0 })
            return "";
        var members = parameters.Select(parameter => $"{QuoteForJson(parameter.Key)}:{FormatParameterValue(parameter.Value)}");
        return "{" + string.Join(',', members) + "}";
    }

    // Formats a value as JSON. A JSON object or array is not quoted. The service expects booleans as "True" and "False".
    private static string FormatParameterValue(object? value) =>
        value switch
        {
            null => "null",
            string text => IsJsonObjectOrArray(text.Trim()) ? text : QuoteForJson(text),
            float or double when !double.IsFinite(Convert.ToDouble(value)) => "null",
            bool or int or long or float or double or decimal => $"{value}",
            _ => QuoteForJson($"{value}"),
        };

    private static string QuoteForJson(string text) => JsonConvert.ToString(text);

    private static bool IsJsonObjectOrArray(string text)
    {
        try
        {
            // Checks the text with System.Text.Json, because Newtonsoft.Json also accepts unquoted names and single quotes, which the
            // service rejects.
            return text is ['{', .., '}'] or ['[', .., ']'] && System.Text.Json.Nodes.JsonNode.Parse(text) is not null;
        }
        catch (System.Text.Json.JsonException)
        {
            return false;
        }
    }
}
