/*
 * Tests user attributes against the JSON conditions of rules. EvaluateCondition is the entry
 * point: it follows a logical operator into nested conditions, or else requires each member to
 * hold for the attribute that FindAttribute locates. EvaluateConditionValue then chooses between
 * literal equality and EvaluateOperator, which calls back into it for nested operands. The methods
 * keep no state between calls; a result depends on the arguments and, for patterns, on the time
 * limit.
 */
using System.Text.RegularExpressions;
using Newtonsoft.Json.Linq;

namespace ConfigSdk;

// Evaluates the conditions of rules.
public static partial class TargetingUtilities
{
    private static readonly TimeSpan RegexTimeout = TimeSpan.FromMilliseconds(100);

    /// <summary>
    /// Evaluates a condition. If it contains a logical operator, only the first one counts and all other members are ignored.
    /// </summary>
    public static bool EvaluateCondition(JToken attributes, JObject condition)
    {
        if (condition["$or"] is { } any)
            return EvaluateOr(attributes, (JArray)any);
        // "$nor" negates the result of EvaluateOr, so it holds only if none of its conditions
        // does. With an empty list it is false, because EvaluateOr accepts an empty list.
        if (condition["$nor"] is { } none)
            return !EvaluateOr(attributes, (JArray)none);
        if (condition["$and"] is { } all)
            return EvaluateAnd(attributes, (JArray)all);
        if (condition["$not"] is { } opposite)
            return !EvaluateCondition(attributes, (JObject)opposite);
        // Members are combined with AND, and an empty condition is met by all users.
        return condition.Properties().All(member => EvaluateConditionValue(member.Value, FindAttribute(attributes, member.Name)));
    }

    public static bool EvaluateOr(JToken attributes, JArray conditions) =>
        conditions.Count == 0 || conditions.Any(condition => EvaluateCondition(attributes, (JObject)condition));

    public static bool EvaluateAnd(JToken attributes, JArray conditions) =>
        conditions.All(condition => EvaluateCondition(attributes, (JObject)condition));

    /// <summary>
    /// Example: 5 requires the attribute to equal 5, while {"$gte": 5, "$lt": 10} accepts 7 because
    /// both operators hold. If one key lacks the $ prefix, the whole object is compared literally.
    /// </summary>
    public static bool EvaluateConditionValue(JToken conditionValue, JToken? attributeValue) =>
        conditionValue is JObject operators && IsOperatorObject(operators)
            ? operators.Properties().All(member => EvaluateOperator(member.Name, attributeValue, member.Value))
            : JToken.DeepEquals(conditionValue, attributeValue ?? JValue.CreateNull());

    public static bool IsOperatorObject(JObject obj) => obj.Properties().All(member => member.Name.StartsWith('$'));

    /// <summary>
    /// "$ne" and "$not" negate a complete result, so whatever makes the inner test false, such as
    /// an unknown operator under "$not", makes them true. "$size" passes the element count on as a
    /// value, so its operand can be a number or an operator object such as {"$gt": 2}.
    /// </summary>
    public static bool EvaluateOperator(string op, JToken? attributeValue, JToken conditionValue) =>
        op switch
        {
            "$eq" => conditionValue is JValue && JToken.DeepEquals(conditionValue, attributeValue),
            "$ne" => !EvaluateOperator("$eq", attributeValue, conditionValue),
            "$lt" => Compare(attributeValue, conditionValue) < 0,
            "$lte" => Compare(attributeValue, conditionValue) <= 0,
            "$gt" => Compare(attributeValue, conditionValue) > 0,
            "$gte" => Compare(attributeValue, conditionValue) >= 0,
            "$regex" => attributeValue is not null && MatchesPattern(attributeValue.ToString(), conditionValue.ToString()),
            "$in" => conditionValue is JArray allowed && ContainsText(allowed, attributeValue),
            "$nin" => conditionValue is JArray barred && !ContainsText(barred, attributeValue),
            "$all" => conditionValue is JArray conditions
                && attributeValue is JArray elements
                && conditions.All(condition => elements.Any(element => EvaluateConditionValue(condition, element))),
            "$elemMatch" => HasMatchingElement(conditionValue, attributeValue),
            "$size" => attributeValue is JArray array && EvaluateConditionValue(conditionValue, array.Count),
            "$exists" => (bool)conditionValue == (GetJsonTypeName(attributeValue) != "null"),
            "$type" => GetJsonTypeName(attributeValue) == conditionValue.ToString(),
            "$not" => !EvaluateConditionValue(conditionValue, attributeValue),
            _ => false,
        };

    /// <summary>
    /// Elements can be scalars or objects: {"$gt": 5} tests the element itself, while {"level":
    /// {"$gt": 5}} tests a member of it. An empty list has no match.
    /// </summary>
    public static bool HasMatchingElement(JToken condition, JToken? attributeValue)
    {
        if (condition is not JObject test || attributeValue is not JArray elements)
            return false;
        return elements.Any(IsMatch);

        bool IsMatch(JToken element) =>
            (IsOperatorObject(test) && EvaluateConditionValue(test, element)) || EvaluateCondition(element, test);
    }

    /// <summary>
    /// A missing attribute and a JSON null share the name "null", so "$exists" treats both as
    /// absent. Token types not listed, such as dates, give "unknown".
    /// </summary>
    public static string GetJsonTypeName(JToken? attributeValue) =>
        attributeValue?.Type switch
        {
            null or JTokenType.Null or JTokenType.Undefined => "null",
            JTokenType.Object => "object",
            JTokenType.Array => "array",
            JTokenType.Integer or JTokenType.Float => "number",
            JTokenType.String => "string",
            JTokenType.Boolean => "boolean",
            _ => "unknown",
        };

    /// <summary>
    /// For "device.os", this reads "device" and then "os" within it. A step into something other
    /// than an object gives null, so list indexes and names that contain a dot can't be reached.
    /// </summary>
    private static JToken? FindAttribute(JToken attributes, string path) =>
        path.Split('.').Aggregate((JToken?)attributes, (value, step) => (value as JObject)?[step]);

    private static int? Compare(JToken? attribute, JToken operand) => (attribute as JValue)?.CompareTo((JValue)operand);

    private static bool ContainsText(JArray array, JToken? value) =>
        value is not null && array.Any(element => element.ToString() == value.ToString());

    private static bool MatchesPattern(string text, string pattern)
    {
        try
        {
            return Regex.IsMatch(text, pattern, RegexOptions.None, RegexTimeout);
        }
        catch (Exception failure) when (failure is ArgumentException or RegexMatchTimeoutException)
        {
            // An invalid pattern or a timeout counts as no match instead of ending the evaluation.
            return false;
        }
    }
}
