using Google.Protobuf;

namespace Tidewarden.Server;

/// <summary>The web page behind the harbour's question in the message center.</summary>
internal sealed class QuestionPage : Feature, IWebFeature, IListener<MessageListed>
{
    private static readonly string[] Answers = ["spinning", "building", "raiding"];

    public string WebRoot => "question/";

    public void On(MessageListed news)
    {
        if (news.Letter.Kind != LetterKind.Question) return;
        string address = news.Caller.WebAddress($"{WebRoot}ask?uid={news.Player.Uid}");
        news.Item.SpecData = new MessageCenterMessageItemAsk { AskUrl = address }.ToByteString();
    }

    public WebPage? Answer(WebCall call)
    {
        int uid = call.Fields.Int("uid");
        PageWriter writer = Get<LocalPages>().WriterFor(uid);
        return call.Path[WebRoot.Length..] switch
        {
            "ask" => writer.Page("question", $"<h2>{writer["question.text"]}</h2>"
                + string.Concat(Answers.Select(answer => $"""<p><a href="/{WebRoot}thanks?uid={uid}">{writer["question." + answer]}</a></p>"""))),
            "thanks" => writer.Page("answered", $"<p>{writer["answered.text"]}</p>"),
            _ => null,
        };
    }
}
